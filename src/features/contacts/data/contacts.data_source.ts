import { register } from '@/core/injection/get_it';
import { ContactModel } from '@/models/contact.model';
import { dioClient } from '@/network/dio_client';
import { readableRecords } from '@/network/readable_records';

/** Throws when it fails. */
export class ContactsDataSource {
  /** Also those who are not there now. */
  async getContacts() {
    const queryParameters = { offline: 'true' };
    const response = await dioClient.get('/rest/WsDataManager/Contacts', { queryParameters });
    const list = response.dataOrFail('Error getting contacts');
    return readableRecords(list, (item) => ContactModel.fromJson(item)).records;
  }
}

register(ContactsDataSource, () => new ContactsDataSource());
