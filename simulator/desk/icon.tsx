import { icons } from '@iconify-json/lucide';

interface IconProps {
  /** As the icon set names it; its older names don't count. */
  name: string;
  /** With a label the icon says something; without one it decorates. */
  label?: string;
  /** As large as the text around it, unless it is said here. */
  size?: string;
  className?: string;
}

export function Icon({ name, label, size = 'size-[1.2em]', className = '' }: IconProps) {
  return (
    <svg
      viewBox="0 0 24 24"
      className={`shrink-0 ${size} ${className}`}
      role={label ? 'img' : undefined}
      aria-label={label}
      aria-hidden={!label}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: the drawing comes from an installed package.
      dangerouslySetInnerHTML={{ __html: icons.icons[name]?.body ?? '' }}
    />
  );
}
