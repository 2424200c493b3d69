export { ContactsPage } from '../contacts/contacts-page.ts';
