import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import { InputWidget } from '@/core/ui/input.widget';

/** What an area is called. */
export function GeofenceNameInput({ name, onChanged }: { name: string; onChanged: (name: string) => void }) {
  const texts = useLocalizations();
  return (
    <InputWidget
      hint={texts.text('geofenceScreen.name')}
      initialText={name}
      lines={1}
      textInputAction="next"
      suffixIcon={<AppImage asset="assets/images/edit-task.svg" className="size-24 text-readable-blue" />}
      onChanged={onChanged}
    />
  );
}
