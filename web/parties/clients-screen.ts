import { Component, DestroyRef, inject, viewChild } from '@angular/core';
import { QuickActionService } from '../core/shop/quick-action-service.ts';
import { ContactsPage } from './contacts/contacts-page.ts';

@Component({
  selector: 'app-clients',
  imports: [ContactsPage],
  template: '<app-contacts kind="CLIENT" />',
})
export class ClientsScreen {
  private readonly page = viewChild.required(ContactsPage);

  constructor() {
    const subscription = inject(QuickActionService).on('addClient', () => this.page().add());
    inject(DestroyRef).onDestroy(() => subscription.unsubscribe());
  }
}
