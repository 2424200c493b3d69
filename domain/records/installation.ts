export type OnboardingStep = 'categories' | 'products' | 'services' | 'workers' | 'done';

/** What a shop prints on its documents. */
export interface StoreInfo {
  appName: string;
  phone: string;
  address: string;
  phone2: string;
  taxNumber: string;
}

/** Without a sign-in the contact lines and the step are left out. */
export interface InstallationSetup extends Partial<StoreInfo> {
  completed: boolean;
  appName: string;
  /** False until the first administrator signed in. */
  accountExists: boolean;
  /** Absent until it was chosen. */
  baseCurrency?: string;
  secondCurrency?: string;
  rateUnitCurrency?: string;
  /** When the shop's data were deleted last; absent if they never were. */
  begunAt?: string;
  /** Tells this shop from others. */
  shopId?: string;
  /** Those whose data were here before a reset or restore: what their tills sold belongs here, too. */
  formerShopIds?: string[];
  /** The last backup that was restored, when, and the last thing that it knew of. */
  restored?: { id: string; at: string; until: string };
  /** The step of the guide to go on with; absent when it is done. */
  onboardingStep?: OnboardingStep;
}

export interface InstallationSetupRequest {
  baseCurrency: string;
  appName: string;
  phone?: string | null;
  address?: string | null;
  /** A code, or `NONE` for a shop with one currency. */
  secondCurrency?: string | null;
}
