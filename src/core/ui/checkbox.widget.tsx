import { AppImage } from './app_image';

interface CheckboxWidgetProps {
  onTap: () => void;
  value: boolean;
  label: string;
}

/** A check box of a form, as high as its text. */
export const CheckboxWidget = (props: CheckboxWidgetProps) => <CheckLine {...props} className="" />;

interface CheckLabelWidgetProps {
  onTap: () => void;
  selected: boolean;
  label: string;
}

/** One option of a list from which several can be chosen. */
export const CheckLabelWidget = ({ selected, ...props }: CheckLabelWidgetProps) => (
  <CheckLine
    {...props}
    value={selected}
    className="min-h-48 py-4 leading-tight transition-colors active:bg-main-blue/15"
  />
);

const CheckLine = ({ onTap, value, label, className }: CheckboxWidgetProps & { className: string }) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the square is the control.
  <label className={`flex cursor-pointer items-center gap-12 font-semibold text-16 ${className}`}>
    <CheckSquare onTap={onTap} value={value} />
    {label}
  </label>
);

/** The box with its tick, for a label of one's own around it. */
export const CheckSquare = ({ onTap, value }: Omit<CheckboxWidgetProps, 'label'>) => (
  <span className="relative size-24 shrink-0">
    <input
      type="checkbox"
      className={`size-full cursor-[inherit] appearance-none rounded-8 border-2 border-readable-blue ${value ? 'bg-readable-blue' : 'bg-white'}`}
      checked={value}
      onChange={onTap}
    />
    {value && (
      <AppImage
        asset="assets/images/check.svg"
        className="pointer-events-none absolute inset-0 m-auto size-18 text-white"
      />
    )}
  </span>
);
