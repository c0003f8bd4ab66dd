import { expect, test } from 'vitest';
import { BaseController } from '@/core/domain/base_controller';
import { Listeners } from '@/core/listeners/listeners';
import { PatientDetailsScreenController } from './patient_details.controller';
import { TabType } from './tab_type';

test('what is added to the record is seen at once, and no tab lives on unseen', async () => {
  const living: string[] = [];
  const openTab = async (tab: TabType) => {
    const controller = new BaseController();
    controller.dispose = () => living.splice(living.indexOf(tab), 1);
    living.push(tab);
    return { Screen: () => null, controller };
  };
  const details = new PatientDetailsScreenController(TabType.home, openTab);
  details.selectTab(TabType.chat);
  await expect.poll(() => living).toEqual(['chat']);
  Listeners.seenAdditionListener.add();
  await expect.poll(() => [details.selectedTab, ...living]).toEqual(['clinicalData', 'clinicalData']);
  details.dispose();
  expect(living).toEqual([]);
});
