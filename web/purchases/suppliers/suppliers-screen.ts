import { Component } from '@angular/core';
import { ContactsPage } from '../../parties/shared/contacts-page.ts';

@Component({
  selector: 'app-suppliers',
  imports: [ContactsPage],
  template: '<app-contacts kind="SUPPLIER" />',
})
export class SuppliersScreen {}
