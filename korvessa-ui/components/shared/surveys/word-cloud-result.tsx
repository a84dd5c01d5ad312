/*
 * Turns the word counts in a question's summary into a word cloud, or into a short message if
 * there are none. The cloud itself is loaded lazily, with a placeholder until it is there.
 */
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { memberOf } from "korvessa-utilities/common/operation";
import { Suspense } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

const WordCloud = lazyPart(() => import("korvessa-ui/components/shared/charts/word-cloud"));

export type WordCloudResultOptions = Readonly<{
  /** The least room that the words get, in pixels. */
  minSize?: readonly [width: number, height: number] | undefined;
}>;

type Props = Readonly<{ summaryForQuestion: unknown; wordCloudOptions?: WordCloudResultOptions | undefined }>;

/** The words that people have used, the larger the more of them did. */
export function WordCloudResult({ summaryForQuestion, wordCloudOptions: { minSize } = {} }: Props) {
  // Object() turns a missing wordCount into an empty object, so no words come out and the message
  // is shown. A count of { fair: 3 } becomes the text "fair" with the value 3.
  const words = Object.entries(Object(memberOf(summaryForQuestion, "wordCount"))).map(([text, count]) => ({
    text,
    value: Number(count) || 0,
  }));
  if (words.length === 0)
    return (
      <p className="flexcard_result-none">
        <FormattedMessage id="no.poll.results.yet" defaultMessage="No poll results yet." />
      </p>
    );
  // Without a minSize this is undefined, and spreading it adds no props, which leaves the sizes to
  // the cloud.
  const sizes = minSize && { height: minSize[1], minSize: 22, maxSize: 110 };
  return (
    <Suspense fallback={<Delayed />}>
      <WordCloud words={words} {...sizes} />
    </Suspense>
  );
}
