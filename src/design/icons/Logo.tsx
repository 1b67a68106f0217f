import { appName } from '../../l10n/brand';

interface Props {
  readonly height?: number | undefined;
  /** Only the first letter, for narrow places. */
  readonly isShort?: boolean | undefined;
  readonly color?: string | undefined;
}

/** Drawn as paths, because the font may not be loaded yet. */
export function Logo({ height = 40, isShort = false, color = 'var(--primary)' }: Props) {
  const width = isShort ? 44 : 117;
  return (
    <svg
      width={(height * width) / 44}
      height={height}
      viewBox={`0 0 ${width} 44`}
      fill="none"
      stroke={color}
      strokeWidth="9"
      role="img"
      aria-label={appName}
    >
      <path d="M36.500 22a15.500 15.500 0 1 0-31 0a15.500 15.500 0 1 0 31 0M24 25l14 14" />
      {!isShort && <path d="M53 40V6.500h11.500a8.500 8.500 0 0 1 0 17H53M64 23l10.500 17M82 2l15 36L112 2" strokeLinejoin="bevel" />}
    </svg>
  );
}
