import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { ParameterSelectionDialog } from '@/core/ui/parameter_selection.dialog';
import * as Utils from '@/utils/utils';
import { StatusLink } from './status_link';
import { useAddMeasurement } from './use_add_measurement';

/** For a device's first use in a browser: asks which one it is, then the browser shows what lies nearby. */
export function PairingLink() {
  const { devices, scanner } = useAddMeasurement();
  const texts = useLocalizations();
  const { bluetoothDevices } = devices;
  if (bluetoothDevices.length === 0) return null;

  const pair = (index: number) => scanner.pair(bluetoothDevices[index]).catch(Utils.logFailure);
  const choose = () =>
    rootNavigator.showDialog(
      () => (
        <ParameterSelectionDialog
          title={texts.text('measurementScreen.chooseDevice')}
          options={bluetoothDevices.map(({ modelDescription }) => modelDescription)}
          onSelected={pair}
        />
      ),
      { transition: 'panel' },
    );
  return (
    <StatusLink
      text={texts.text('measurementScreen.pairDevice')}
      onTap={() => (bluetoothDevices.length === 1 ? pair(0) : choose())}
    />
  );
}
