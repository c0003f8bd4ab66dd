import { isValid, lightFormat, parseISO } from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import type { Levels, ProgressiveBadge } from '../data/badge.model';
import { isEarned, percentageOf } from '../domain/badge_progress';
import { CircularProgressBar } from './circular_progress_bar';

interface CardBadgeLevelWidgetProps {
  /** The badge itself, or one of its levels. */
  item: ProgressiveBadge | Levels;
  level: number;
}

/** What a level asks for and gives, and how far the person has come. */
export function CardBadgeLevelWidget({ item, level }: CardBadgeLevelWidgetProps) {
  const texts = useLocalizations();
  return (
    <article className="rounded-18 bg-linear-to-r from-black/10 to-main-blue/10 p-12">
      <header className="flex justify-between gap-8 font-bold">
        <h2>
          {texts.text('gamification.level')}: {level}
        </h2>
        <span className="text-readable-yellow">
          {texts.text('gamification.coins')}: {item.coinValue ?? 0}
        </span>
      </header>
      <div className="flex items-center justify-between gap-8">
        <div className="min-w-0">
          <p className={`font-semibold ${isEarned(item) ? 'text-readable-green' : 'text-readable-blue'}`}>
            {isEarned(item) ? earnedText(item, texts) : progressText(item, texts)}
          </p>
          <p className="mt-4 line-clamp-4 text-14">{item.badgeDescription}</p>
        </div>
        <CircularProgressBar
          radius={40}
          strokeWidth={18}
          percentage={percentageOf(item)}
          imageName={item.imageName}
        />
      </div>
    </article>
  );
}

function earnedText({ dateEarned }: ProgressiveBadge | Levels, texts: AppLocalizations) {
  const day = parseISO(dateEarned ?? '');
  if (!isValid(day)) return texts.text('gamification.earned');
  return `${texts.text('gamification.earnedOn')}${lightFormat(day, 'dd/MM/yyyy')}`;
}

const progressText = (item: ProgressiveBadge | Levels, texts: AppLocalizations) =>
  `${texts.text('gamification.progress')}${item.completionsMade ?? ''} / ${item.completionsNeeded ?? ''}`;
