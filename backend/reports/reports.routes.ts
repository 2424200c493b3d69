import { type FastifyPluginAsyncTypebox, Type } from '@fastify/type-provider-typebox';
import { actorOf } from '../core/http.ts';
import { invalid } from '../core/refusal.ts';
import { amount, isoDate, language, viewingQuery } from '../core/schema.ts';
import { purchasePrices, purchasesOfProduct } from './purchase-prices.ts';
import { reportPdf } from './report-pdf.ts';
import { categoryProducts, reportSummary } from './summary.ts';

const period = { startDate: isoDate, endDate: isoDate };
const currency = Type.String({ maxLength: 10 });
const id = Type.Integer({ minimum: 0 });
const summaryQuery = Type.Object({
  ...period,
  ...viewingQuery,
});
const categoryQuery = Type.Object({ ...summaryQuery.properties, categoryId: Type.Optional(id) });
const pdfQuery = Type.Object({
  ...period,
  lang: language,
  currency,
  rate: amount,
  storeName: Type.Optional(Type.String({ maxLength: 200 })),
});
const supplier = { supplierId: Type.Optional(id) };
const pricesQuery = Type.Object({
  ...period,
  ...supplier,
  categoryId: Type.Optional(id),
  lowStockOnly: Type.Optional(Type.Boolean()),
  purchasedOnly: Type.Optional(Type.Boolean()),
});
const productParam = Type.Object({ productId: Type.Integer({ minimum: 1 }) });

export const reportRoutes: FastifyPluginAsyncTypebox = async app => {
  const config = { rights: ['PAGE_REPORTS'] } as const;
  const pricesConfig = { rights: ['REPORT_PURCHASE_PRICES'] } as const;

  app.get('/reports/summary', { schema: { querystring: summaryQuery }, config }, async ({ query }) => {
    refuseBackwards(query);
    return reportSummary(query);
  });

  app.get(
    '/reports/category-products',
    { schema: { querystring: categoryQuery }, config },
    async ({ query }) => {
      refuseBackwards(query);
      return categoryProducts(query, query.categoryId ?? null);
    },
  );

  app.get('/reports/export-pdf', { schema: { querystring: pdfQuery }, config }, async (request, reply) => {
    refuseBackwards(request.query);
    return reply.type('application/pdf').send(await reportPdf(actorOf(request), request.query));
  });

  app.get(
    '/reports/purchase-prices',
    { schema: { querystring: pricesQuery }, config: pricesConfig },
    async ({ query }) => {
      refuseBackwards(query);
      return purchasePrices(query);
    },
  );

  app.get(
    '/reports/purchase-prices/:productId/history',
    { schema: { params: productParam, querystring: Type.Object(supplier) }, config: pricesConfig },
    async ({ params, query }) => purchasesOfProduct(params.productId, query.supplierId),
  );
};

function refuseBackwards({ startDate, endDate }: { startDate: string; endDate: string }): void {
  if (startDate <= endDate) return;
  throw invalid(['The period ends before it begins.', 'تنتهي الفترة قبل أن تبدأ.']);
}
