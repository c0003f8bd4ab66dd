import { LoadingIndicator } from './loading_indicator';

interface AppButtonWidgetProps {
  text: string;
  onTap?: () => void;
  isLoading?: boolean;
  enabled?: boolean;
  outlined?: boolean;
  /** The fill while it can't be pressed, as a class such as "bg-dark-blue/30". */
  disabledColor?: string;
}

/** The main button of a screen. */
export function AppButtonWidget(props: AppButtonWidgetProps) {
  const { text, onTap, isLoading = false, enabled = true, outlined = false, disabledColor } = props;
  const fill = enabled ? 'bg-readable-blue' : (disabledColor ?? 'bg-main-blue/45');
  const look = outlined ? 'border border-main-blue text-readable-blue' : `${fill} text-white`;
  return (
    <button
      type="button"
      className={`min-h-48 w-full rounded-48 px-16 py-4 text-16 font-bold leading-tight ${look}`}
      disabled={!enabled}
      aria-busy={isLoading}
      aria-label={isLoading ? text : undefined}
      onClick={isLoading ? undefined : onTap}
    >
      {isLoading ? <LoadingIndicator size={24} className={outlined ? '' : 'text-white'} /> : text}
    </button>
  );
}
