import { Component } from '@angular/core';
import { TablesHall } from './tables-hall.ts';

/** Where a café sells. */
@Component({
  selector: 'app-table-orders',
  imports: [TablesHall],
  template: `<app-tables-hall />`,
  host: { class: 'touch' },
})
export class TableOrdersScreen {}
