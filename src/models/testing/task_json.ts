import { DataContentModel } from '../data_content.model';

/** What the server sends of one occurrence of a medication task. */
export const taskExecutionJson = (dataContent: object = {}, changes: object = {}) => ({
  id: 12,
  groupKey: 'g',
  begin: '2026-03-07T08:00:00.000Z',
  end: '2026-03-07T09:00:00.000Z',
  title: 'Paracetamol',
  description: '',
  category: '2',
  externalTaskID: '',
  dataContent: dataContentText(dataContent),
  taskExecutionType: '',
  interval: 0,
  tolerance: 0,
  executionPeriod: 1,
  numberExecutionsInPeriod: '1',
  affectedTitle: '',
  affectedDescription: '',
  executionPeriodNumber: 3,
  executed: false,
  executionEntities: [],
  taskParentID: null,
  appID: 1,
  isRestricted: '',
  ...changes,
});

/** With every key, as the server writes it. */
export const dataContentText = (dataContent: object) =>
  JSON.stringify(DataContentModel.fromJson(dataContent));
