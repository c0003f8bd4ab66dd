interface ReactionAllergyCardWidgetProps {
  text: string;
  isSelected: boolean;
  onTap: () => void;
}

export const ReactionAllergyCardWidget = ({ text, isSelected, onTap }: ReactionAllergyCardWidgetProps) => (
  <button
    type="button"
    className={`flex min-h-56 w-full items-center border-main-blue/15 border-b px-20 py-8 text-left font-semibold ${isSelected ? 'bg-readable-blue text-white' : 'bg-white'}`}
    aria-pressed={isSelected}
    onClick={onTap}
  >
    {text}
  </button>
);
