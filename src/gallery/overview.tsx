import { supportedLanguages } from '@/core/localization/supported_languages';
import { groupNames } from './group';

const phone = { width: 360, height: 800 };
const tablet = { width: 800, height: 1100 };

const languages = Object.keys(supportedLanguages);
const screens = [
  ...languages.map((language) => ({ language, size: phone })),
  ...languages.map((language) => ({ language, size: tablet })),
];

interface OverviewProps {
  group: string | null;
  /** How large the person wants to read, as the phone's settings have it: "1.5" is the most. */
  textScale: string | null;
}

/** One group of components as every language and size shows it. */
export function Overview({ group, textScale }: OverviewProps) {
  const shown = group ?? groupNames[0];
  const text = textScale ? `&text=${textScale}` : '';
  return (
    <div className="gallery-overview">
      <nav>
        {groupNames.map((name) => (
          <a key={name} href={`?group=${name}${text}`} aria-current={name === shown ? 'page' : undefined}>
            {name.replaceAll('_', ' ')}
          </a>
        ))}
        <a href={`?group=${shown}${text ? '' : '&text=1.5'}`}>{text ? 'text at 100 %' : 'text at 150 %'}</a>
      </nav>
      <div className="gallery-screens">
        {screens.map(({ language, size }) => (
          <figure key={`${language} ${size.width}`}>
            <figcaption>
              {language}, {size.width} × {size.height}
            </figcaption>
            <iframe
              {...size}
              title={`${shown}, ${language}`}
              src={`?group=${shown}&language=${language}${text}`}
            />
          </figure>
        ))}
      </div>
    </div>
  );
}
