export { HelpAssistantWidget } from '../assistant/help-assistant-widget.ts';
