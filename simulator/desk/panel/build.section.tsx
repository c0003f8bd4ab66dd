import type { SimulatedPhone } from '../../phone/simulated_phone';
import { Button, Buttons, Choice, Section, TextInput } from '../controls';

const releases = Object.fromEntries(
  ['8.1.0', '9', '10', '11', '12', '13', '14', '15', '16'].map((r) => [r, r]),
);
const flavors = { qa: 'qa', prod: 'prod', staging: 'staging (unknown)' };
const languages = ['en-US', 'pt-PT', 'it-IT', 'nl-NL', 'pt-BR', 'de-DE'];

/** Facts that the application reads when it starts: a change restarts it. */
export function BuildSection({ phone }: { phone: SimulatedPhone }) {
  const { flavor, version, androidRelease } = phone.surroundings;
  const set = (values: Parameters<SimulatedPhone['change']>[0]) => {
    phone.change(values);
    phone.restart();
  };
  return (
    <Section title="Language, phone and build" isOpen>
      <Buttons>
        {languages.map((language) => (
          <Button
            key={language}
            isOn={phone.surroundings.languages[0] === language}
            onClick={() => set({ languages: [language] })}
          >
            {language}
          </Button>
        ))}
      </Buttons>
      <Choice
        label="Android release"
        value={androidRelease}
        options={releases}
        onChange={(release) => set({ androidRelease: release })}
      />
      <TextInput
        label="Version"
        value={version ?? ''}
        placeholder="that of this build"
        onChange={(text) => set({ version: text || null })}
      />
      <Choice label="Flavour" value={flavor} options={flavors} onChange={(value) => set({ flavor: value })} />
      <p className="text-slate-500">A change restarts the application.</p>
    </Section>
  );
}
