import { expect, test, vi } from 'vitest';
import { register } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { offlineManager } from '@/core/offline/offline_manager';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { TaskController } from '../domain/task.controller';
import { tellRefusals } from './tell_refusals';

test('one dialog tells of several refused tasks, and another one of what is refused once that was read', async () => {
  installPlatform(testPlatform());
  const getTasks = vi.fn(async () => {});
  register(TaskController, () => ({ getTasks }) as unknown as TaskController);
  const end = tellRefusals();
  const refuse = async (times: number) => {
    offlineManager.hasRefusal.add(true);
    await vi.waitFor(() => expect(getTasks).toHaveBeenCalledTimes(times));
  };
  await refuse(1);
  await refuse(2);
  expect(rootNavigator.entries).toHaveLength(1);

  rootNavigator.entries[0].close();
  await refuse(3);
  expect(rootNavigator.entries).toHaveLength(1);
  end();
});
