import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { ContactsDataSource } from './contacts.data_source';

/** What fails is logged and answered with null. */
export class ContactsRepository extends BaseRepository {
  constructor(private readonly dataSource: ContactsDataSource) {
    super();
  }

  getContacts() {
    return this.attempt('getContacts', () => this.dataSource.getContacts(), null);
  }
}

register(ContactsRepository, () => new ContactsRepository(getIt(ContactsDataSource)));
