import type { AccessAnswer } from '@/platform/testing/test_health_connect';
import type { HealthStores } from '../../phone/health_stores';
import type { SimulatedPhone } from '../../phone/simulated_phone';
import { Button, Buttons, Choice, Section, Switch } from '../controls';

const answers: Record<AccessAnswer, string> = { yes: 'Yes', no: 'No', none: 'No answer' };

/** What can happen to the phone's owner now, by the words on its button. */
const additions: Record<string, (health: HealthStores) => void> = {
  'Weigh 68.9 kg': (health) => health.weigh(68.9),
  'A night': (health) => health.sleep(),
  '500 steps': (health) => health.walkSteps(500),
  'A walk of 30 minutes': (health) => health.walk(30),
  'A week with a watch': (health) => health.wearWatch(7 * 24),
};

const stores = { healthConnect: 'Health Connect', googleFit: 'Google Fit' } as const;

/** The phone's health stores, which other applications fill, and its owner's watch. */
export function HealthSection({ phone }: { phone: SimulatedPhone }) {
  const { health, watch } = phone;
  const change = (work: () => void) => {
    work();
    phone.notifyListeners();
  };
  return (
    <Section title="Health stores and watch">
      <Buttons>
        {Object.entries(additions).map(([name, add]) => (
          <Button key={name} onClick={() => change(() => add(health))}>
            {name}
          </Button>
        ))}
      </Buttons>
      {(['healthConnect', 'googleFit'] as const).map((name) => (
        <div key={name}>
          <Switch
            label={`${stores[name]}${health[name].isAccessible ? ', which the application may read' : ''}`}
            isOn={health[name].isInstalled}
            onChange={(isInstalled) => change(() => Object.assign(health[name], { isInstalled }))}
          />
          <Choice
            label="When asked for access"
            value={health[name].answer}
            options={answers}
            onChange={(answer) => change(() => Object.assign(health[name], { answer }))}
          />
        </div>
      ))}
      {health.googleFit.liveActivity && <p>Google Fit is recording: {health.googleFit.liveActivity.kind}</p>}
      <hr className="border-slate-200" />
      <Switch
        label="A watch"
        isOn={watch.isPaired}
        onChange={(isPaired) => change(() => Object.assign(watch, { isPaired }))}
      />
      {watch.items.map(({ path, data }) => (
        <pre key={path} className="whitespace-pre-wrap text-xs">
          {path} {JSON.stringify({ ...data, refreshToken: '***' }, null, 1)}
        </pre>
      ))}
    </Section>
  );
}
