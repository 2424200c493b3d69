export interface PriceList {
  id: number;
  nameEn: string;
  nameAr: string;
  description: string | null;
  /** The shop's ordinary selling prices; there is always one such list. */
  isDefault: boolean;
  /** Can't be deleted. */
  system: boolean;
}

export interface PriceListRequest {
  nameEn: string;
  nameAr: string;
  description?: string | null;
  isDefault?: boolean | null;
}

/** What one packaging costs in one list. */
export interface PackagingPrice {
  priceListId: number;
  priceListName: string;
  priceListNameAr: string;
  packagingId: number;
  packagingName: string;
  productId: number;
  productName: string;
  price: number;
  /** Null is the base currency. */
  currency: string | null;
}

export interface PackagingPriceRequest {
  packagingId: number;
  price: number;
  currency?: string | null;
}
