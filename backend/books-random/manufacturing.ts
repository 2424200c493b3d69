import type { Events, RandomShop } from './shop.ts';

export const manufacturingEvents = ({ between, bread }: RandomShop): Events => ({
  manufacture: async () => [
    'POST',
    '/manufacturing',
    { productId: bread.id, quantityProduced: between(0.5, 12, 3) },
  ],
});
