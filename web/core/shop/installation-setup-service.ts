import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type {
  InstallationSetup,
  InstallationSetupRequest,
  OnboardingStep,
  StoreInfo,
} from '../../../domain/records/installation.ts';
import { ApiService } from '../http/api-service.ts';

@Injectable({ providedIn: 'root' })
export class InstallationSetupService {
  private readonly api = inject(ApiService);

  get(): Observable<InstallationSetup> {
    return this.api.get('/installation-setup');
  }

  complete(request: InstallationSetupRequest): Observable<unknown> {
    return this.api.post('/installation-setup/complete', request);
  }

  setOnboardingStep(step: OnboardingStep): Observable<unknown> {
    return this.api.put('/installation-setup/onboarding', { step });
  }

  addCurrency(code: string, rate: number): Observable<unknown> {
    return this.api.post('/currencies', { code, rate });
  }

  updateStoreInfo(info: StoreInfo): Observable<StoreInfo> {
    return this.api.put('/installation-setup/store-info', info);
  }
}
