/*
 * Shows a rating question's average to one decimal and a row per possible rating, with a meter for
 * its share of all answers. All figures are read from a summary of unknown shape.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { memberOf } from "korvessa-utilities/common/operation";

/**
 * A missing member and one that is not a number both become 0, so toFixed and the meter always get
 * a number.
 */
const numberIn = (value: unknown, name: string): number => Number(memberOf(value, name) ?? 0) || 0;

type Props = Readonly<{ summaryForQuestion: unknown; ratingCount?: number | undefined }>;

/** The average of a rating, and how often each was given. */
export function RatingResult({ summaryForQuestion, ratingCount = 5 }: Props) {
  const counts = memberOf(summaryForQuestion, "rateCount");
  const answersCount = numberIn(summaryForQuestion, "answersCount");
  // Highest first: a ratingCount of 5 gives 5, 4, 3, 2, 1.
  const ratings = Array.from({ length: ratingCount }, (_, index) => ratingCount - index);
  return (
    <div className="flexcard_rating">
      <p className="flexcard_rating-average">
        <strong>{numberIn(summaryForQuestion, "average").toFixed(1)}</strong> of {ratingCount}
      </p>
      <ul className="flexcard_rating-counts">
        {ratings.map((rating) => {
          // Counts are keyed by the rating as text. The meter's maximum is at least 1, which keeps
          // its range from being empty without answers.
          const count = numberIn(counts, String(rating));
          return (
            <li key={rating}>
              <span>
                {rating} <Icon name="fas fa-star" />
              </span>
              <meter
                min={0}
                max={Math.max(answersCount, 1)}
                value={count}
                aria-label={`${rating} of ${ratingCount}`}
              />
              <span>{count}</span>
            </li>
          );
        })}
      </ul>
    </div>
  );
}
