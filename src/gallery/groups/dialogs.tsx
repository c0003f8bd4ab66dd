import { rootNavigator } from '@/core/navigation/navigator';
import { ChooseBooleanValueDialogWidget } from '@/core/ui/choose_boolean_value.dialog';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { DeleteDialog } from '@/core/ui/delete.dialog';
import { HelpVideoDialog, helpVideoOptions } from '@/core/ui/help_video.dialog';
import { MessageType } from '@/core/ui/message_type';
import { ParameterSelectionDialog } from '@/core/ui/parameter_selection.dialog';
import { PermissionsDialogWidget } from '@/core/ui/permissions.dialog';
import { TextDialog } from '@/core/ui/text.dialog';
import { TwoAnswersDialog } from '@/core/ui/two_answers.dialog';
import { AttachmentListDialog } from '@/features/notes/ui/attachment_list.dialog';
import {
  PassiveModeErrorDialog,
  PassiveModeResumeDialog,
  PassiveModeWarningDialog,
} from '@/features/passive_mode/ui/passive_mode_dialogs';
import { Attachment } from '@/models/attachment.model';
import * as Utils from '@/utils/utils';
import type { Group } from '../group';

const advice = 'Drink a glass of water with every tablet, and rest for ten minutes before you measure. ';
const attachments = (...names: string[]) =>
  names.map((name, idAttachment) => new Attachment({ name, idAttachment }));

const dialog = (build: () => React.ReactNode) => () => rootNavigator.showDialog(build).then(console.info);
const permission = (name: 'sendVoiceChat' | 'camera' | 'gallery' | 'uploadFile' | 'videocall') =>
  dialog(() => (
    <PermissionsDialogWidget titleKey={`privacy.${name}.title`} messageKey={`privacy.${name}.reason`} />
  ));

const SidePanel = () => (
  <aside className="absolute inset-y-0 right-0 w-280 bg-white p-20">
    <h2>What is new</h2>
  </aside>
);
const OpenedScreen = () => (
  <main>
    <CustomAppBarWidget title="New note" leading={<BackButtonAppBarWidget />} />
  </main>
);

export default {
  dialogs: {
    'Side panel': () => rootNavigator.showDialog(() => <SidePanel />, { transition: 'drawer' }),
    'Screen that a side panel opens': () =>
      rootNavigator.push(Utils.createEndDrawerRoute(async () => ({ Screen: OpenedScreen }))),
    'Message of success': () => Utils.showMessageDialog('The note is saved.', MessageType.success),
    'Message of an alert': () =>
      Utils.showMessageDialog(
        'Your measurement is stored on this phone. It is sent as soon as there is a network again.',
        MessageType.alert,
      ),
    'Message of an error': () => Utils.showMessageDialog('That did not work.', MessageType.error),
    Text: dialog(() => <TextDialog title="Attention" text="This profile can't add notes." />),
    'Long text': dialog(() => (
      <TextDialog title="What to watch when you measure at home" text={advice.repeat(10)} />
    )),
    Delete: dialog(() => <DeleteDialog prefix="deleteSurveyDialog" />),
    'Question with two answers': dialog(() => (
      <TwoAnswersDialog
        question="What does your meter show?"
        answers={[
          { value: 'mgdL', text: '25 mg/dL' },
          { value: 'mmol/L', text: '25 mmol/L' },
        ]}
      />
    )),
    'One of two answers': dialog(() => (
      <ChooseBooleanValueDialogWidget
        title="Highlighted"
        labels={['Yes', 'No']}
        initialValue={false}
        onSelected={console.info}
      />
    )),
    'One of many': () =>
      rootNavigator.showDialog(
        () => (
          <ParameterSelectionDialog
            title="Kind of activity"
            options={['Cycling', 'Running', 'Swimming', 'Training with an elliptical trainer', 'Walking']}
            initialIndex={3}
            onSelected={console.info}
          />
        ),
        { transition: 'panel' },
      ),
    'Permission for voice messages': permission('sendVoiceChat'),
    'Permission for the camera': permission('camera'),
    'Permission for the gallery': permission('gallery'),
    'Permission for files': permission('uploadFile'),
    'Permission for video calls': permission('videocall'),
    'Passive mode: what it needs': dialog(() => <PassiveModeWarningDialog />),
    'Passive mode: not running': dialog(() => <PassiveModeResumeDialog />),
    'Passive mode: something is missing': dialog(() => (
      <PassiveModeErrorDialog
        descriptionKey="settingsScreen.bluetoothDeniedDescription"
        onOpenSettings={console.info}
      />
    )),
    'One attachment': dialog(() => (
      <AttachmentListDialog attachments={attachments('Blood test.pdf')} onOpen={console.info} />
    )),
    'Many attachments': dialog(() => (
      <AttachmentListDialog
        attachments={attachments(
          'Blood test.pdf',
          'Recommendations_of_the_cardiologist_after_the_appointment_in_March.pdf',
          ...['Left knee.jpg', 'Right knee.jpg', 'Weights.csv', 'Diet.pdf', 'Exercises.pdf'],
        )}
        onOpen={console.info}
      />
    )),
    'Help video that is not there': () =>
      rootNavigator.showDialog(() => <HelpVideoDialog videoUrl="/no-such-video" />, helpVideoOptions),
  },
} satisfies Group;
