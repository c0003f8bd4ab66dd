import { useEffect, useState } from 'react';
import { useController } from '@/core/domain/use_controller';
import { Button } from './controls';
import type { Desk } from './desk';
import { Icon } from './icon';
import { Panel } from './panel/panel';
import { Phone } from './phone';

const margin = 12;
const panelWidth = 440;

function useWindowSize() {
  const [size, setSize] = useState({ width: window.innerWidth, height: window.innerHeight });
  useEffect(() => {
    const follow = () => setSize({ width: window.innerWidth, height: window.innerHeight });
    window.addEventListener('resize', follow);
    return () => window.removeEventListener('resize', follow);
  }, []);
  return size;
}

/** The phones on the left, and what surrounds the selected one on the right. */
export function DeskScreen({ desk }: { desk: Desk }) {
  useController(desk);
  const window = useWindowSize();
  const phones = Object.values(desk.phones);
  const room = {
    width: (window.width - panelWidth - margin) / phones.length - margin,
    height: window.height - 2 * margin,
  };
  return (
    <main className="flex h-dvh gap-3 overflow-hidden bg-slate-200 p-3 text-[13px] text-slate-900">
      {phones.map((phone) => (
        <Phone key={phone.name} desk={desk} phone={phone} room={room} />
      ))}
      <div className="flex min-w-0 grow flex-col gap-3 overflow-y-auto">
        <div className="flex gap-1.5">
          {phones.length > 1 ? (
            phones.map((phone) => (
              <Button key={phone.name} isOn={phone === desk.selected} onClick={() => desk.select(phone)}>
                The {phone.name}'s phone
              </Button>
            ))
          ) : (
            <Button onClick={() => desk.select(desk.addPhone())}>
              <Icon name="plus" /> A second phone, for a carer
            </Button>
          )}
        </div>
        <Panel key={desk.selected.name} desk={desk} phone={desk.selected} />
      </div>
    </main>
  );
}
