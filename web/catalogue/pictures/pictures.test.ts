import { firstValueFrom } from 'rxjs';
import { describe, expect, it } from 'vitest';
import { createServices, fakeLocalStore, refuse } from '../../core/testing.ts';
import { ProductImageService } from '../../api/product-image-service.ts';
import { decodedSize, fitted } from './shrink-picture.ts';

describe('a picture', () => {
  it.each([
    [100, 50, 100, 50],
    [4000, 3000, 256, 192],
    [1, 5000, 1, 256],
  ])('of %d × %d is kept at %d × %d', (width, height, ...size) => {
    expect(Object.values(fitted({ width, height }))).toEqual(size);
  });

  it('is as large as its bytes', () => {
    expect(decodedSize('data:image/jpeg;base64,AAAABBBB')).toBe(6);
  });
});

describe('pictures of products', () => {
  fakeLocalStore();

  it('have a new address whenever they change', async () => {
    let version = 1;
    const images = createServices(({ method, path }) => {
      if (method === 'PUT') return { version: ++version };
      if (method === 'DELETE') return null;
      return path === '/product-images/index' ? [{ productId: 7, version }] : refuse(500);
    }).get(ProductImageService);
    await firstValueFrom(images.load());
    expect([images.hasImage(7), images.hasImage(8), images.hasPackagingImage(70)]).toEqual([
      true,
      false,
      false,
    ]);
    expect(images.urlForCard(7, 70)).toMatch(/\/api\/product-images\/7\/raw\?v=1$/);
    await firstValueFrom(images.set(7, 'data:'));
    expect(images.urlForCard(7)).toMatch(/7\/raw\?v=2$/);
    await firstValueFrom(images.setPackaging(70, 'data:'));
    expect(images.urlForCard(7, 70)).toMatch(/packaging\/70\/raw\?v=3$/);
    await firstValueFrom(images.removePackaging(70));
    await firstValueFrom(images.remove(7));
    expect(images.urlForCard(7, 70)).toBeNull();
  });

  it('stay as they were when the backend refuses', async () => {
    const images = createServices(() => refuse(400)).get(ProductImageService);
    await expect(firstValueFrom(images.set(7, 'data:'))).rejects.toMatchObject({ status: 400 });
    await expect(firstValueFrom(images.load())).rejects.toMatchObject({ status: 400 });
    expect(images.urlFor(7)).toBeNull();
  });
});
