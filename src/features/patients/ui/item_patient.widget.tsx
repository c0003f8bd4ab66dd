import type { ReactNode } from 'react';
import { AppImage } from '@/core/ui/app_image';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { CheckSquare } from '@/core/ui/checkbox.widget';
import type { HexColor } from '@/resources/app_colors';
import * as Utils from '@/utils/utils';

/** What can be done with the person. */
export enum ItemType {
  check = 'check',
  list = 'list',
  remove = 'remove',
  call = 'call',
}

interface ItemPatientWidgetProps {
  name: string;
  subtitle: string;
  /** In design units. */
  subtitleSize: number;
  /** Relative to the server's base address. */
  imageUrl: string | null;
  itemType: ItemType;
  isChecked?: boolean;
  /** For a red dot after the name: what is new. */
  news?: string;
  /** Of a dot on the picture. */
  statusColor?: HexColor | null;
  onTap: () => void;
  /** For the button at the end; without it, a tap there is one on the row. */
  onActionTap?: () => void;
  /** What the button at the end does, for those who can't see it. */
  actionLabel?: string;
}

const marks = {
  remove: { asset: 'assets/images/remove.svg', fill: 'bg-main-blue/15' },
  call: { asset: 'assets/images/call.svg', fill: 'bg-main-blue/30' },
} as const;

/** A person as one row of a list. */
export function ItemPatientWidget(props: ItemPatientWidgetProps) {
  const { itemType, isChecked = false, onTap, onActionTap, actionLabel } = props;
  if (itemType === ItemType.check) {
    return (
      // biome-ignore lint/a11y/noLabelWithoutControl: the square is the control.
      <label className={`${row} cursor-pointer pl-20`}>
        <span className="mr-16 flex">
          <CheckSquare value={isChecked} onTap={onTap} />
        </span>
        <Person {...props} />
      </label>
    );
  }
  const mark = itemType !== ItemType.list && marks[itemType];
  const picture = mark && (
    <span className={`grid size-48 shrink-0 place-items-center rounded-48 text-readable-blue ${mark.fill}`}>
      <AppImage asset={mark.asset} className="size-24" label={onActionTap ? undefined : actionLabel} />
    </span>
  );
  return (
    <div className={`${row} pr-20`}>
      <button
        type="button"
        className="flex min-w-0 grow items-center self-stretch pl-20 text-left"
        onClick={onTap}
      >
        <Person {...props} />
        {!onActionTap && picture}
      </button>
      {onActionTap && (
        <button type="button" aria-label={actionLabel} onClick={onActionTap}>
          {picture}
        </button>
      )}
    </div>
  );
}

const row = 'mb-4 flex min-h-72 items-center bg-white';

function Person(props: ItemPatientWidgetProps): ReactNode {
  const { name, subtitle, subtitleSize, imageUrl, news, statusColor } = props;
  return (
    <>
      <span className="relative">
        <CircleAuthorizedImage path={imageUrl} size={48} />
        {statusColor && (
          <span
            className="absolute top-34 left-34 size-14 rounded-14"
            style={{ background: Utils.getEquivalentColorWithoutOpacity(statusColor).css }}
          />
        )}
      </span>
      <span className="min-w-0 grow px-8 py-4 leading-tight">
        <span className="flex items-center gap-6 font-bold text-16">
          <span className="min-w-0 wrap-anywhere">{name}</span>
          {news && (
            <span className="size-8 shrink-0 rounded-8 bg-error-red">
              <span className="sr-only">{news}</span>
            </span>
          )}
        </span>
        {subtitle && (
          <span
            className="block wrap-anywhere"
            style={{ fontSize: `calc(var(--unit) * var(--text-scale) * ${subtitleSize})` }}
          >
            {subtitle}
          </span>
        )}
      </span>
    </>
  );
}
