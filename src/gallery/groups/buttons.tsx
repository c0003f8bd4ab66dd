import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { AssignButton } from '@/core/ui/assign_button';
import { DialogButton } from '@/core/ui/dialog_button';
import { HistoryButton } from '@/core/ui/history_button';
import { LabelShowMoreWidget } from '@/core/ui/label_show_more.widget';
import { LabelledRoundButton } from '@/core/ui/labelled_round_button';
import { RoundButton } from '@/core/ui/round_button';
import type { Group } from '../group';

const onTap = () => {};

export default {
  specimens: {
    'Main button': <AppButtonWidget text="Save" onTap={onTap} />,
    'Main button, long text': (
      <AppButtonWidget text="Send the measurements of this week to the whole care team" onTap={onTap} />
    ),
    'Main button, waiting': <AppButtonWidget text="Save" isLoading />,
    'Main button, not enabled': <AppButtonWidget text="Save" enabled={false} />,
    'Main button, not enabled, own colour': (
      <AppButtonWidget text="Save" enabled={false} disabledColor="bg-dark-blue/30" />
    ),
    'Main button, outlined': <AppButtonWidget text="Save" outlined onTap={onTap} />,
    'Main button, outlined and waiting': <AppButtonWidget text="Save" outlined isLoading />,
    'Round button, and one that is on': (
      <div className="flex gap-8">
        <RoundButton asset="assets/images/filter.svg" label="Filter" onTap={onTap} />
        <RoundButton asset="assets/images/filter.svg" label="Filter" onTap={onTap} isOn />
      </div>
    ),
    'Round buttons with a word below: large, small, not enabled': (
      <div className="flex items-start gap-16">
        <LabelledRoundButton asset="assets/images/call.svg" label="Call" onTap={onTap} />
        <LabelledRoundButton asset="assets/images/call.svg" label="Call" onTap={onTap} isSmall />
        <LabelledRoundButton asset="assets/images/call.svg" label="Call" onTap={onTap} disabled />
      </div>
    ),
    'Assign button, upright and in landscape': (
      <div className="flex gap-8">
        <AssignButton label="Assign" onTap={onTap} height={48} width={48} />
        <AssignButton label="Assign" onTap={onTap} height={40} width={40} />
      </div>
    ),
    'Last line of a dialog': (
      <div className="flex justify-between">
        <DialogButton text="Back" icon="assets/images/left-arrow.svg" onTap={onTap} />
        <DialogButton
          text="Next"
          icon="assets/images/right-arrow.svg"
          isIconLast
          enabled={false}
          onTap={onTap}
        />
      </div>
    ),
    History: <HistoryButton onTap={onTap} />,
    'Show more': <LabelShowMoreWidget label="Show more" onTap={onTap} />,
  },
} satisfies Group;
