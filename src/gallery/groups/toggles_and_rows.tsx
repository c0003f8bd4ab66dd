import { CheckboxWidget, CheckLabelWidget } from '@/core/ui/checkbox.widget';
import { LabelizedButtonWidget } from '@/core/ui/labelized_button.widget';
import { LabelizedToggleWidget } from '@/core/ui/labelized_toggle.widget';
import { RoundButton } from '@/core/ui/round_button';
import { ToggleWidget } from '@/core/ui/toggle.widget';
import type { Group } from '../group';
import { Kept } from '../kept';

const onTap = () => {};
const switched = (start: boolean, row: { label: string; subtitle?: string }) => (
  <Kept start={start}>
    {(value, setValue) => (
      <LabelizedToggleWidget
        {...row}
        imageAsset="assets/images/health-connect.png"
        disabled={false}
        value={value}
        onChanged={setValue}
      />
    )}
  </Kept>
);

export default {
  specimens: {
    Switches: (
      <Kept<boolean> start>
        {(value, setValue) => (
          <>
            <ToggleWidget label="First" value={value} onChanged={setValue} />
            <ToggleWidget label="Second" value={!value} onChanged={(isOn) => setValue(!isOn)} />
          </>
        )}
      </Kept>
    ),
    'Row whose switch is being saved': (
      <LabelizedToggleWidget label="Health data" value disabled={false} isBusy onChanged={onTap} />
    ),
    'Row with a switch': switched(true, { label: 'Health data' }),
    'Row with a switch and a second line': switched(false, {
      label: 'Health data of this phone and of the watch',
      subtitle: 'Steps, sleep and heart rate are read once an hour.',
    }),
    'Row that can not be switched now': (
      <LabelizedToggleWidget
        label="Health data"
        value
        disabled
        trailing={<RoundButton asset="assets/images/report.svg" label="Why" onTap={onTap} />}
        onChanged={onTap}
      />
    ),
    'Row that only tells': <LabelizedToggleWidget label="Health data" value disabled={false} />,
    'Rows that lead somewhere': (
      <>
        <LabelizedButtonWidget
          label="Notifications"
          iconAsset="assets/images/push-notification.svg"
          onTap={onTap}
        />
        <LabelizedButtonWidget
          label="Privacy, and what happens with the data that you share with your carers"
          onTap={onTap}
        />
      </>
    ),
    'Options of a list': (
      <Kept<boolean> start>
        {(selected, select) => (
          <>
            <CheckLabelWidget label="Cough" selected={selected} onTap={() => select(!selected)} />
            <CheckLabelWidget
              label="Short of breath when you climb stairs or walk fast"
              selected={!selected}
              onTap={() => select(!selected)}
            />
          </>
        )}
      </Kept>
    ),
    'Check box of a form': (
      <Kept start={false}>
        {(value, setValue) => <CheckboxWidget label="Chronic" value={value} onTap={() => setValue(!value)} />}
      </Kept>
    ),
  },
} satisfies Group;
