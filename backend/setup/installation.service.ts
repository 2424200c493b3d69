import type {
  InstallationSetup,
  InstallationSetupRequest,
  OnboardingStep,
  StoreInfo,
} from '../../domain/records/installation.ts';
import { accountExists } from '../auth/auth.service.ts';
import { shopCurrencies } from '../core/rates.ts';
import { invalid } from '../core/refusal.ts';
import { readSettings, saveSettings } from '../core/settings.ts';
import { chooseCurrencies } from './currencies.service.ts';

interface StoredSetup extends StoreInfo {
  completed: boolean;
  onboardingStep?: OnboardingStep;
}

const readSetup = (): StoredSetup =>
  readSettings<StoredSetup>('setup', {
    completed: false,
    appName: '',
    phone: '',
    address: '',
    phone2: '',
    taxNumber: '',
  });

const save = (changes: Partial<StoredSetup>): void => saveSettings('setup', { ...readSetup(), ...changes });

/** What the screens need to start; strangers on the shop's network learn nothing more than its name. */
export function installationSetup(isSignedIn: boolean): InstallationSetup {
  const { completed, appName, onboardingStep, ...contact } = readSetup();
  const { base, second, rateUnit } = shopCurrencies();
  const restored = readSettings('restored', { id: '', at: '', until: '' });
  const { begunAt } = readSettings('shop', { begunAt: '' });
  const { id: shopId, former: formerShopIds } = readSettings('identity', { id: '', former: [] as string[] });
  return {
    completed,
    appName,
    accountExists: accountExists(),
    ...(completed && { baseCurrency: base }),
    ...(second && { secondCurrency: second, rateUnitCurrency: rateUnit ?? undefined }),
    ...(begunAt && { begunAt }),
    ...(isSignedIn && { ...contact, shopId, formerShopIds }),
    ...(isSignedIn && restored.id && { restored }),
    ...(isSignedIn && onboardingStep !== 'done' && { onboardingStep }),
  };
}

export function completeSetup(request: InstallationSetupRequest): InstallationSetup {
  chooseCurrencies(request.baseCurrency, request.secondCurrency);
  save({
    completed: true,
    appName: checkedName(request.appName),
    phone: request.phone?.trim() ?? '',
    address: request.address?.trim() ?? '',
    onboardingStep: readSetup().onboardingStep ?? 'categories',
  });
  return installationSetup(true);
}

export function setOnboardingStep(onboardingStep: OnboardingStep): void {
  save({ onboardingStep });
}

export function changeStoreInfo(request: StoreInfo): StoreInfo {
  const info: StoreInfo = {
    appName: checkedName(request.appName),
    phone: request.phone.trim(),
    address: request.address.trim(),
    phone2: request.phone2.trim(),
    taxNumber: request.taxNumber.trim(),
  };
  save(info);
  return info;
}

function checkedName(name: string): string {
  if (name.trim()) return name.trim();
  throw invalid(['Enter the name of the shop.', 'أدخل اسم المحل.']);
}
