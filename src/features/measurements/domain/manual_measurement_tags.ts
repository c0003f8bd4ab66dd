import type { AppLocalizations } from '@/core/localization/app_localizations';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';

/** What can be said about a typed measurement with one choice, by the kind of measurement. */
const tagKeys = {
  hypertensive: ['none', 'arrhythmia', 'lyingDown', 'seated', 'rightHand', 'leftHand', 'other'],
  glucose: [
    'none',
    'outOfBed',
    'beforeBreakfast',
    'afterBreakfast',
    'beforeLunch',
    'afterLunch',
    'beforeDinner',
    'afterDinner',
    'beforeSnack',
    'afterSnack',
    'beforeExercise',
    'duringExercise',
    'afterExercise',
    'beforeBed',
    'other',
  ],
  insulin: ['none', 'fast', 'intermediate', 'long', 'mixture', 'nph', 'other'],
  ket: ['none', 'testAtHome', 'testInTheLaboratory', 'other'],
} as const;

type Tags = typeof tagKeys;
type TagTextKey = { [Set in keyof Tags]: `manualTags.${Set}.${Tags[Set][number]}` }[keyof Tags];

export class ManualMeasurementTags {
  private constructor(private readonly name: keyof Tags) {}

  static readonly hypertensive = new ManualMeasurementTags('hypertensive');
  static readonly glucose = new ManualMeasurementTags('glucose');
  static readonly insulin = new ManualMeasurementTags('insulin');
  static readonly ket = new ManualMeasurementTags('ket');

  /** Null for a type without tags. */
  static fromManualDeviceType(type: ManualDeviceTypeEnum): ManualMeasurementTags | null {
    return tagsByType[type] ?? null;
  }

  get keys(): readonly string[] {
    return tagKeys[this.name];
  }

  /** What the chooser offers. */
  translatedKeys(localizations: AppLocalizations): string[] {
    return this.keys.map((key) => localizations.text(this.textKey(key)));
  }

  /** The comment that a choice gives; "none" gives an empty one. */
  translatedKey(localizations: AppLocalizations, index: number): string {
    const key = this.keys[index];
    return !key || key === 'none' ? '' : localizations.text(this.textKey(key));
  }

  private textKey(key: string) {
    return `manualTags.${this.name}.${key}` as TagTextKey;
  }
}

const { blp, hbr, glc, ins, ket, hem } = ManualDeviceTypeEnum;

const tagsByType: Partial<Record<ManualDeviceTypeEnum, ManualMeasurementTags>> = {
  [blp]: ManualMeasurementTags.hypertensive,
  [hbr]: ManualMeasurementTags.hypertensive,
  [glc]: ManualMeasurementTags.glucose,
  [ins]: ManualMeasurementTags.insulin,
  [ket]: ManualMeasurementTags.ket,
  [hem]: ManualMeasurementTags.ket,
};
