/** How far a walk through several steps has come. The rest of the track, 150 wide, is left open. */
export const ProgressBarWidget = ({ unfilledWidth }: { unfilledWidth: number }) => (
  <div className="mx-auto h-6 w-150 overflow-hidden rounded-30 bg-main-blue/30">
    <div
      className="h-full rounded-30 bg-main-blue/70"
      style={{ width: `calc(var(--unit) * ${150 - unfilledWidth})` }}
    />
  </div>
);
