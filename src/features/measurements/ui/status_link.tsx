interface StatusLinkProps {
  text: string;
  onTap: () => unknown;
}

/** Does something about what the text above it says. */
export const StatusLink = ({ text, onTap }: StatusLinkProps) => (
  <button
    type="button"
    className="min-h-40 font-bold text-readable-blue underline underline-offset-4"
    onClick={onTap}
  >
    {text}
  </button>
);
