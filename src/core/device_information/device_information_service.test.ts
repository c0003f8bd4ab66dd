import { expect, test } from 'vitest';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { DeviceInformationService } from './device_information_service';

test('the phone is asked until it has said what it is, then never again', async () => {
  const phone = testPlatform();
  installPlatform(phone);
  const service = new DeviceInformationService();
  const { getDeviceInformation } = phone.build;
  phone.build.getDeviceInformation = async () => {
    throw new Error('The phone is busy');
  };
  expect(await service.getDeviceData()).toEqual({ 'Error:': 'Failed to get platform version.' });

  phone.build.getDeviceInformation = getDeviceInformation;
  const data = await service.getDeviceData();
  expect(data).toMatchObject({ model: 'Phone', androidId: expect.any(Number) });
  expect(await service.getDeviceData()).toBe(data);
});
