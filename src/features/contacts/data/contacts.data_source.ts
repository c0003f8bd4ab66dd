import { register } from '@/core/injection/get_it';
import { ContactModel } from '@/models/contact.model';
import { listOf, nested } from '@/models/record';
import { dioClient } from '@/network/dio_client';

const contacts = listOf(nested(() => ContactModel));

/** Throws when it fails. */
export class ContactsDataSource {
  /** Also those who are not there now. */
  async getContacts() {
    const queryParameters = { offline: 'true' };
    const response = await dioClient.get('/rest/WsDataManager/Contacts', { queryParameters });
    return contacts.read(response.dataOrFail('Error getting contacts'));
  }
}

register(ContactsDataSource, () => new ContactsDataSource());
