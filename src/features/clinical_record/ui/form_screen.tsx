import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { CloseButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { MessageType } from '@/core/ui/message_type';
import * as Utils from '@/utils/utils';

interface FormScreenProps {
  title: string;
  keepText: string;
  /** Said when it could not be saved; everything stays as it is then. */
  errorText: string;
  canKeep: boolean;
  isSaving: boolean;
  /** Answers whether it was saved; the screen closes then. */
  onKeep: () => Promise<boolean>;
  children: ReactNode;
}

/** A form that adds something to a patient's record. */
export function FormScreen(props: FormScreenProps) {
  const { title, keepText, errorText, canKeep, isSaving, onKeep, children } = props;
  const route = useRoute();

  async function keep() {
    if (await onKeep()) route.close();
    else await Utils.showMessageDialog(errorText, MessageType.error);
  }

  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget title={title} leading={<CloseButtonAppBarWidget />} />
      <div className="min-h-0 grow overflow-y-auto">{children}</div>
      <footer className="shrink-0 px-48 pt-8 pb-safe-12">
        <AppButtonWidget
          text={keepText}
          enabled={canKeep}
          isLoading={isSaving}
          onTap={() => void keep().catch(Utils.logFailure)}
        />
      </footer>
    </main>
  );
}

interface FieldHeadingProps {
  label: string;
  /** Opens the whole list. */
  onSeeAll?: () => void;
}

export function FieldHeading({ label, onSeeAll }: FieldHeadingProps) {
  const texts = useLocalizations();
  return (
    <div className="flex items-center justify-between gap-8 pt-8">
      <h2 className="font-semibold text-16">{label}</h2>
      {onSeeAll && (
        <button
          type="button"
          className="-my-8 min-h-48 shrink-0 font-semibold text-readable-blue"
          aria-label={`${texts.text('addAllergyScreen.seeAll')}: ${label}`}
          onClick={onSeeAll}
        >
          {texts.text('addAllergyScreen.seeAll')}
        </button>
      )}
    </div>
  );
}
