import { placeWords } from "korvessa-vendor/d3-cloud";
import { useEffect, useRef, useState } from "korvessa-vendor/react";

type Word = Readonly<{ text: string; value: number }>;

type WordCloudOptions = Readonly<{ minSize?: number | undefined; maxSize?: number | undefined }>;

type Props = WordCloudOptions & Readonly<{ words: readonly Word[]; height?: number | undefined }>;

/** More would not be read, and would take long to place. */
const MOST_WORDS = 80;

/** The words in sizes that tell how often each was said. It brings its library, so whoever needs it loads it lazily. */
export default function WordCloud({ words, height = 260, minSize = 14, maxSize = 56 }: Props) {
  const element = useRef<HTMLDivElement>(null);
  const [around, setAround] = useState<Readonly<{ width: number; font: string }>>();
  useEffect(() => {
    const { current } = element;
    if (!current) return undefined;
    const measure = (): void =>
      setAround({ width: Math.round(current.clientWidth), font: getComputedStyle(current).fontFamily });
    const observer = new ResizeObserver(measure);
    observer.observe(current);
    // Until its font has arrived, a text has another width. Nothing else may have asked for these letters yet.
    void document.fonts.load(`600 1em ${getComputedStyle(current).fontFamily}`).then(measure, measure);
    return () => observer.disconnect();
  }, []);

  const said = words.toSorted((one, other) => other.value - one.value).slice(0, MOST_WORDS);
  const most = Math.max(1, ...said.map(({ value }) => value));
  const toSize = (value: number): number =>
    Math.round(minSize + (maxSize - minSize) * Math.sqrt(Math.max(0, value - 1) / Math.max(1, most - 1)));
  const placed = around?.width
    ? placeWords(
        said.map(({ text, value }) => ({ text, size: toSize(value) })),
        { ...around, height },
      )
    : [];
  return (
    <div ref={element} className="word-cloud">
      {around && (
        <svg
          width={around.width}
          height={height}
          viewBox={`${-around.width / 2} ${-height / 2} ${around.width} ${height}`}
          role="img"
          aria-label={said.map(({ text, value }) => `${text}: ${value}`).join(", ")}
        >
          {placed.map(({ text, size, x, y }) => (
            <text
              key={text}
              x={x}
              y={y}
              fontSize={size}
              fontWeight={600}
              textAnchor="middle"
              fill="currentcolor"
            >
              {text}
            </text>
          ))}
        </svg>
      )}
    </div>
  );
}
