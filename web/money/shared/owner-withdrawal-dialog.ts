export { OwnerWithdrawalDialog } from '../owners/owner-withdrawal-dialog.ts';
