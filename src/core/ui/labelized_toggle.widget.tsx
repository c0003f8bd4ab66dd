import type { ReactNode } from 'react';
import type { ImageAsset } from '@/resources/image_assets';
import { AppImage } from './app_image';
import { ToggleWidget } from './toggle.widget';

interface LabelizedToggleWidgetProps {
  label: string;
  value: boolean;
  /** The switch is not shown; `trailing` may stand in its place. */
  disabled: boolean;
  trailing?: ReactNode;
  subtitle?: string;
  imageAsset?: ImageAsset;
  /** Without it the row only tells. */
  onChanged?: (value: boolean) => void;
  /** A change is being saved. */
  isBusy?: boolean;
}

/** A row of the settings with a switch. A tap anywhere on it flips the switch. */
export function LabelizedToggleWidget(props: LabelizedToggleWidgetProps) {
  const { label, value, disabled, trailing, subtitle, imageAsset, onChanged, isBusy } = props;
  const isSwitch = onChanged && !disabled;
  const Row = isSwitch ? 'label' : 'div';
  return (
    <Row
      className={`flex min-h-56 items-center gap-12 border-main-blue/15 border-b ${subtitle ? 'pb-12' : ''}`}
    >
      {imageAsset && <AppImage asset={imageAsset} className="size-21 text-main-blue" />}
      <span className="min-w-0 grow py-8 font-semibold text-16 leading-tight">
        {label}
        {subtitle && <span className="block font-normal text-13">{subtitle}</span>}
      </span>
      {isSwitch ? <ToggleWidget value={value} onChanged={onChanged} isBusy={isBusy} /> : disabled && trailing}
    </Row>
  );
}
