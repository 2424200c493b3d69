export { StatementPrintService } from '../statement/statement-print-service.ts';
