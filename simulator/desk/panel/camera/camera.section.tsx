import english from '@assets/lang/en.json';
import type { Food } from '@/platform/food_labelers/food_labelers';
import type { SimulatedPhone } from '../../../phone/simulated_phone';
import { Button, Buttons, Choice, Field, Section } from '../../controls';
import bloodPressure from './blood_pressure.jpg';
import noDigits from './no_digits.jpg';
import orangeJuice from './orange_juice.jpg';
import thermometer from './thermometer.jpg';

const scenes = {
  'Blood pressure 119/69': bloodPressure,
  'Temperature 37.0': thermometer,
  'A packet with its barcode': orangeJuice,
  'Nothing to read': noDigits,
};

const foods: Record<Food | '', string> = { '': 'none', ...english.nutrition.camera.foods };

/** What lies before the camera. Without a choice here the browser asks for a file when a photograph is taken. */
export function CameraSection({ phone }: { phone: SimulatedPhone }) {
  const { cameraPicture } = phone;
  const show = async (name: string, address: string) => {
    const picture = await (await fetch(address)).blob();
    phone.showToCamera(new File([picture], name, { type: picture.type }));
  };
  return (
    <Section title="The camera sees">
      <Buttons>
        {Object.entries(scenes).map(([name, address]) => (
          <Button key={name} isOn={cameraPicture?.name === name} onClick={() => void show(name, address)}>
            {name}
          </Button>
        ))}
        <Button isOn={!cameraPicture} onClick={() => phone.showToCamera(null)}>
          Ask for a file
        </Button>
      </Buttons>
      <Field label="A picture of your own">
        <input
          type="file"
          accept="image/*"
          className="w-56 text-xs"
          onChange={({ target }) => phone.showToCamera(target.files?.[0] ?? null)}
        />
      </Field>
      <Choice
        label="A food"
        value={phone.surroundings.foodsInSight[0] ?? ''}
        options={foods}
        onChange={(food) => phone.change({ foodsInSight: food ? [food] : [] })}
      />
    </Section>
  );
}
