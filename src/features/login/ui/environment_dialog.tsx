import { useState } from 'react';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { refuseBack, useBackGuard, useRoute } from '@/core/navigation/route_context';
import { RoundButton } from '@/core/ui/round_button';
import { fieldText, onActionKey, standardLook, type TextInputAction } from '@/core/ui/text_field';
import { ToggleWidget } from '@/core/ui/toggle.widget';
import { WheelPicker } from '@/core/ui/wheel_picker';
import { EnvironmentController } from '../domain/environment.controller';

interface EnvironmentDialogProps {
  instanceNames: readonly string[];
  currentInstanceName: string;
}

/** The sheet that asks for a server instance and closes with its name. It also holds the person's own proxy. */
export function EnvironmentDialog({ instanceNames, currentInstanceName }: EnvironmentDialogProps) {
  const texts = useLocalizations();
  const route = useRoute();
  useBackGuard(refuseBack);
  const controller = useController(
    useState(() => new EnvironmentController(instanceNames, currentInstanceName))[0],
  );
  const { visibleNames, showAdvancedSettings } = controller;

  return (
    <section
      className={`absolute inset-x-0 bottom-0 flex max-h-full flex-col gap-20 rounded-t-8 bg-white pt-20 ${showAdvancedSettings ? 'h-500' : 'h-300'}`}
    >
      <header className="flex shrink-0 items-center justify-between gap-8 px-20">
        <RoundButton
          asset="assets/images/settings.svg"
          label={texts.text('environmentDialog.advancedSettings')}
          isOn={showAdvancedSettings}
          onTap={() => controller.toggleAdvancedSettings()}
        />
        <h2 className="text-center font-semibold text-18">{texts.text('environmentDialog.instance')}</h2>
        <RoundButton
          asset="assets/images/check.svg"
          label={texts.text('addTaskScreen.keep')}
          onTap={() => route.close(controller.confirm())}
        />
      </header>
      <div className="min-h-0 overflow-y-auto">
        {visibleNames.length > 0 && (
          <WheelPicker
            label={texts.text('environmentDialog.instance')}
            entries={visibleNames}
            selected={controller.selectedIndex}
            onTurn={(index) => controller.select(index)}
            className="h-185 w-full"
          />
        )}
        {showAdvancedSettings && <ProxySettings controller={controller} />}
      </div>
    </section>
  );
}

function ProxySettings({ controller }: { controller: EnvironmentController }) {
  const texts = useLocalizations();
  const { proxy } = controller;
  return (
    <div className="flex flex-col gap-10 px-20 pt-30 pb-30">
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch is one. */}
      <label className="flex items-center justify-between font-semibold">
        {texts.text('environmentDialog.proxy')}
        <ToggleWidget
          value={proxy.isEnabled}
          onChanged={(isEnabled) => controller.changeProxy({ isEnabled })}
        />
      </label>
      <ProxyField
        hint={texts.text('environmentDialog.proxyIp')}
        value={proxy.ip}
        maxLength={15}
        action="next"
        enabled={proxy.isEnabled}
        onChanged={(ip) => controller.changeProxy({ ip })}
      />
      <ProxyField
        hint={texts.text('environmentDialog.proxyPort')}
        value={proxy.port}
        maxLength={4}
        action="done"
        enabled={proxy.isEnabled}
        onChanged={(port) => controller.changeProxy({ port })}
      />
    </div>
  );
}

interface ProxyFieldProps {
  hint: string;
  value: string;
  maxLength: number;
  action: TextInputAction;
  enabled: boolean;
  onChanged: (text: string) => void;
}

const ProxyField = ({ hint, value, maxLength, action, enabled, onChanged }: ProxyFieldProps) => (
  <input
    className={`${fieldText} ${standardLook} h-48 shrink-0 px-16 disabled:opacity-40`}
    inputMode="decimal"
    placeholder={hint}
    aria-label={hint}
    value={value}
    maxLength={maxLength}
    enterKeyHint={action}
    disabled={!enabled}
    onKeyDown={onActionKey(action)}
    onChange={({ target }) => onChanged(target.value)}
  />
);
