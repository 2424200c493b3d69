export { HelpLauncher } from '../assistant/help-launcher.ts';
