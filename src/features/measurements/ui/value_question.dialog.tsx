import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { DialogButton } from '@/core/ui/dialog_button';
import { DialogCard } from '@/core/ui/dialog_card';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import type { ManualEntry } from '../domain/manual_entry';
import { fieldsOf } from '../domain/manual_inputs';
import { valueName } from './measurement_name';

interface ValueInWordsProps {
  entry: ManualEntry;
  position: number;
  value: string;
}

/** "Glucose: 155 mg/dL" */
export function ValueInWords({ entry, position, value }: ValueInWordsProps) {
  const texts = useLocalizations();
  const [dataType = ''] = MeasurementConstants.dataTypeGroupMap[entry.selectedDevice?.modelName ?? ''] ?? [];
  const unit = Utils.getMeasurementDataUnit(dataType, texts) || texts.text(fieldsOf(entry)[position].unit);
  return (
    <p className="text-16">
      {valueName(entry, position, texts)}:{' '}
      <span className="whitespace-nowrap font-semibold">
        <span className="text-38">{value}</span> {unit}
      </span>
    </p>
  );
}

/** Asks whether values are right. */
export function ValueQuestionDialog({ children }: { children: ReactNode }) {
  const texts = useLocalizations();
  return (
    <QuestionDialog title={texts.text('measurementOcrScreen.measurementVerification')}>
      {children}
    </QuestionDialog>
  );
}

/** Closes with true for "yes" and false for "no". */
export function QuestionDialog({ title, children }: { title: string; children?: ReactNode }) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <DialogCard title={title} className="max-h-full">
      <div className="overflow-y-auto px-20 pb-16 text-center empty:hidden">{children}</div>
      <footer className="flex justify-between border-dark-blue/15 border-t px-8">
        <DialogButton
          text={texts.text('measurementOcrScreen.no')}
          icon="assets/images/close.svg"
          onTap={() => route.close(false)}
        />
        <DialogButton
          text={texts.text('measurementOcrScreen.yes')}
          icon="assets/images/check.svg"
          onTap={() => route.close(true)}
        />
      </footer>
    </DialogCard>
  );
}
