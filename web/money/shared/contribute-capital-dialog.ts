export { ContributeCapitalDialog } from '../owners/contribute-capital-dialog.ts';
