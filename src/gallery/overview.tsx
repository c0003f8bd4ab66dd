import { supportedLanguages } from '@/core/localization/supported_languages';
import { groupNames } from './group';

const phone = { width: 360, height: 800 };
const tablet = { width: 800, height: 1100 };

const languages = Object.keys(supportedLanguages);
const screens = [
  ...languages.map((language) => ({ language, size: phone })),
  ...languages.map((language) => ({ language, size: tablet })),
];

/** One group of components as every language and size shows it. */
export function Overview({ group }: { group: string | null }) {
  const shown = group ?? groupNames[0];
  return (
    <div className="gallery-overview">
      <nav>
        {groupNames.map((name) => (
          <a key={name} href={`?group=${name}`} aria-current={name === shown ? 'page' : undefined}>
            {name.replaceAll('_', ' ')}
          </a>
        ))}
      </nav>
      <div className="gallery-screens">
        {screens.map(({ language, size }) => (
          <figure key={`${language} ${size.width}`}>
            <figcaption>
              {language}, {size.width} × {size.height}
            </figcaption>
            <iframe {...size} title={`${shown}, ${language}`} src={`?group=${shown}&language=${language}`} />
          </figure>
        ))}
      </div>
    </div>
  );
}
