/** A badge for what the person has not seen yet. */
export function NewContentIndicator({ text }: { text: string }) {
  return (
    <span className="relative inline-block rounded-20 bg-readable-blue px-10 py-2 font-bold text-12 text-white">
      {text}
      <span className="absolute -top-6 -right-6 grid size-12 place-items-center rounded-12 bg-white">
        <span className="size-8 rounded-8 bg-error-red" />
      </span>
    </span>
  );
}
