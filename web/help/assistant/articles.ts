import { type HelpArticle } from './article.ts';
import { cashArticles } from './articles/cash.ts';
import { followUpArticles } from './articles/follow-up.ts';
import { productArticles } from './articles/products.ts';
import { purchaseArticles } from './articles/purchases.ts';
import { returnArticles } from './articles/returns.ts';
import { sellingArticles } from './articles/selling.ts';
import { serviceArticles } from './articles/services.ts';
import { settingsArticles } from './articles/settings.ts';
import { startArticles } from './articles/start.ts';
import { stockArticles } from './articles/stock.ts';

/** Everything the assistant can explain, in the order in which it is listed. */
export const helpArticles: readonly HelpArticle[] = [
  ...startArticles,
  ...sellingArticles,
  ...serviceArticles,
  ...productArticles,
  ...purchaseArticles,
  ...returnArticles,
  ...followUpArticles,
  ...cashArticles,
  ...stockArticles,
  ...settingsArticles,
];
