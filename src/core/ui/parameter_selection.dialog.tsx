import { useState } from 'react';
import { WheelPanel } from './wheel_panel';
import { WheelPicker } from './wheel_picker';

interface ParameterSelectionDialogProps {
  /** Receives the position of the option that is confirmed. */
  onSelected: (index: number) => void;
  options: readonly string[];
  title: string;
  initialIndex?: number;
}

/** Asks for one text of a list, on a wheel at the bottom of the screen. */
export function ParameterSelectionDialog(props: ParameterSelectionDialogProps) {
  const { onSelected, options, title, initialIndex = 0 } = props;
  const [index, setIndex] = useState(initialIndex);
  return (
    <WheelPanel title={title} onConfirm={() => onSelected(index)}>
      <WheelPicker
        label={title}
        entries={options}
        selected={index}
        onTurn={setIndex}
        className="h-220 w-full"
      />
    </WheelPanel>
  );
}
