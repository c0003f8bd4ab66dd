import { takeFocus } from '@/core/ui/take_focus';

/** What a step of the planning asks. It is read out when the step opens. */
export const StepQuestion = ({ text }: { text: string }) => (
  <h2 ref={takeFocus} tabIndex={-1} className="pb-16 font-semibold text-16">
    {text}
  </h2>
);
