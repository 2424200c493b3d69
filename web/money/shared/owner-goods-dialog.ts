export { OwnerGoodsWithdrawalDialog } from '../owners/owner-goods-dialog.ts';
