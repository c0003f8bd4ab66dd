import type { ReactNode } from 'react';

/** Holds a screen's main button below what the screen shows. */
export const BottomBar = ({ children }: { children: ReactNode }) => (
  <div className="box-content grid h-64 shrink-0 place-items-center border-main-blue/30 border-t bg-main-blue/15 px-20 pb-[env(safe-area-inset-bottom)]">
    <div className="min-w-150 max-w-full">{children}</div>
  </div>
);
