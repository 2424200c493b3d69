import type { CapitalTransactionRequest } from '../../../../domain/records/shareholders.ts';
import type { CashMovement } from '../../shared/cash-movement/cash-movement.ts';

export const capitalRequest = (movement: CashMovement): CapitalTransactionRequest => ({
  ...movement.request(),
  transactionDate: movement.isBackdated() ? movement.date() : undefined,
});
