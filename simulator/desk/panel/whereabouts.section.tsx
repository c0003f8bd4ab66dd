/*
 * Moves a patient about on the demo server, by typed coordinates or in steps to the four sides.
 * Both ways end in move, which checks the place, remembers it here and sends it with the chosen
 * username.
 */
import { useState } from 'react';
import { useController } from '@/core/domain/use_controller';
import { Button, Buttons, Choice, Section, TextInput } from '../controls';
import type { DemoServer } from '../demo_server';

/**
 * Only shown at first: the server hears of a place once somebody moves.
 */
const start = { latitude: 38.7223, longitude: -9.1393 };

/** Some 200 metres. */
const step = 0.002;
/**
 * Degrees to the north, then to the east. A step of longitude is shorter away from the equator:
 * near 38.7° it is about 174 metres, against 222 for latitude.
 */
const steps = { North: [step, 0], East: [0, step], South: [-step, 0], West: [0, -step] } as const;

/** Tells the demo platform where a patient is, in place of the devices that do so for real patients. */
export function WhereaboutsSection({ server }: { server: DemoServer }) {
  const { people } = useController(server);
  const [username, setUsername] = useState('anna');
  // One place for all patients: choosing another sends nothing, and the next step starts from
  // where the last one ended.
  const [{ latitude, longitude }, setPlace] = useState(start);
  const patients = people.filter(({ profile }) => profile === 'USR');

  function move(latitude: number, longitude: number) {
    if (!Number.isFinite(latitude) || !Number.isFinite(longitude)) return;
    setPlace({ latitude, longitude });
    void server.control('whereabouts', { username, latitude, longitude });
  }
  // Adding fractions can leave a long tail of digits; four decimals cut it off, so 38.7223 + 0.002
  // becomes 38.7243.
  const round = (degrees: number) => Number(degrees.toFixed(4));

  return (
    <Section title="Where a patient is">
      <Choice
        label="Patient"
        value={username}
        options={Object.fromEntries(patients.map((patient) => [patient.username, patient.name]))}
        onChange={setUsername}
      />
      <TextInput
        label="Latitude, longitude"
        value={`${latitude}, ${longitude}`}
        onChange={(text) => {
          // A part that is missing becomes NaN, which move turns away.
          const [latitude = Number.NaN, longitude = Number.NaN] = text.split(',').map(Number);
          move(latitude, longitude);
        }}
      />
      <Buttons>
        {Object.entries(steps).map(([name, [north, east]]) => (
          <Button key={name} onClick={() => move(round(latitude + north), round(longitude + east))}>
            {name}
          </Button>
        ))}
      </Buttons>
    </Section>
  );
}
