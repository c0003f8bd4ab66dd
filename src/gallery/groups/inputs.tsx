import { AppImage } from '@/core/ui/app_image';
import { AsyncInputWidget } from '@/core/ui/async_input.widget';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import { FieldPickerWidget } from '@/core/ui/field_picker.widget';
import { InputWidget } from '@/core/ui/input.widget';
import { InputTriggerWidget } from '@/core/ui/input_trigger.widget';
import { PasswordInputWidget } from '@/core/ui/password_input.widget';
import type { Group } from '../group';
import { Kept } from '../kept';

const onTap = () => {};
const substances = ['Peanuts', 'Penicillin', 'Pollen'];

/** The slow server finds "p…", knows nothing else and fails for "x". */
async function findSubstances(text: string) {
  await new Promise((resolve) => setTimeout(resolve, 1000));
  if (text === 'x') throw new Error('The server fails');
  return substances.filter((substance) => substance.toLowerCase().startsWith(text.toLowerCase()));
}

const input = { hint: 'Name of the disease', textInputAction: 'done', lines: 1 } as const;
const password = (isInvalid: boolean) => (
  <Kept start={false}>
    {(isVisible, setVisible) => (
      <PasswordInputWidget
        hint="Password"
        value="sunflower"
        onChanged={onTap}
        isVisible={isVisible}
        onToggleVisible={() => setVisible(!isVisible)}
        isInvalid={isInvalid}
        textInputAction="done"
        autoComplete="current-password"
      />
    )}
  </Kept>
);
const trigger = { iconAsset: 'assets/images/calendar.svg', label: 'Repeat', onTap } as const;

export default {
  specimens: {
    'Search bar': (
      <Kept start="">
        {(text, setText) => <CustomSearchBar visible hint="Search" initialText={text} onChanged={setText} />}
      </Kept>
    ),
    'Search bar with an end': (
      <CustomSearchBar
        visible
        hint="Search"
        initialText="Maria"
        onChanged={onTap}
        suffix={<AppImage asset="assets/images/settings.svg" className="size-24 text-main-blue" />}
      />
    ),
    'Text field, checked when it is sent': (
      <form className="flex flex-col gap-8" onSubmit={(event) => event.preventDefault()}>
        <Kept start="">
          {(text, setText) => (
            <InputWidget
              {...input}
              initialText={text}
              onChanged={setText}
              validator={(value) => (value ? undefined : 'Please say which disease it is.')}
            />
          )}
        </Kept>
        <button type="submit">Send</button>
      </form>
    ),
    'Text field of four lines': <InputWidget {...input} lines={4} initialText="One line" onChanged={onTap} />,
    'Text field with suggestions': (
      <Kept start="">
        {(text, setText) => (
          <AsyncInputWidget
            hint="Substance"
            noItemsText="Nothing was found"
            initialText={text}
            onChanged={setText}
            onSuggestionSelected={setText}
            suggestionsCallback={findSubstances}
            itemBuilder={(substance) => substance}
          />
        )}
      </Kept>
    ),
    Password: password(false),
    'Password, refused': password(true),
    'Chosen value': <InputTriggerWidget {...trigger} value="Every day" hasValue hasError={false} />,
    'Chosen value, missing': <InputTriggerWidget {...trigger} value="Choose" hasValue={false} hasError />,
    'Date field': <FieldPickerWidget label="Starts" value="7 March" isEmpty={false} onTap={onTap} />,
    'Date field, empty': <FieldPickerWidget label="Ends" value="Choose a date" isEmpty onTap={onTap} />,
  },
} satisfies Group;
