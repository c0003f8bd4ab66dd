import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { GeofenceNameInput } from './geofence_name_input';

/** Asks for the name of a new area; undefined when the person has thought better of it. */
export const askForName = (isCircular: boolean) =>
  rootNavigator.showDialog<string>(() => <GeofenceBottomSheet isCircular={isCircular} />, {
    transition: 'panel',
  });

function GeofenceBottomSheet({ isCircular }: { isCircular: boolean }) {
  const texts = useLocalizations();
  const route = useRoute();
  const [name, setName] = useState('');
  const title = isCircular ? 'addCircularGeofence' : 'addPolygonalGeofence';
  return (
    <section className="absolute inset-x-0 bottom-0 flex flex-col gap-16 rounded-t-30 bg-white px-20 pt-24 pb-safe-24">
      <h2 className="text-center font-bold text-18">{texts.text(`geofenceScreen.${title}`)}</h2>
      <GeofenceNameInput name={name} onChanged={setName} />
      <AppButtonWidget
        text={texts.text('geofenceScreen.continue')}
        enabled={name !== ''}
        onTap={() => route.close(name)}
      />
    </section>
  );
}
