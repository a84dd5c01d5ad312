import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import type { BadgeProps } from "korvessa-vendor/antd";
import { Suspense } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

const Badge = lazyPart(() => import("korvessa-ui/components/shared/kit/badge"));

type Props = PropsWithChildren<
  Pick<BadgeProps, "dot" | "offset" | "showZero" | "size" | "status" | "text" | "title"> &
    Readonly<{ count?: number | undefined; overflowCount?: number | string }>
>;

/** The kit would paint what stands in it, and draw it smaller than before it came. The number looks as all numbers of new things do. */
const STYLES = {
  root: { color: "inherit", fontSize: "inherit" },
  indicator: { background: "var(--accent)", color: "var(--on-accent)", boxShadow: "none", fontWeight: 700 },
};

/** At the corner of what it counts, but a long number reaches inwards: an icon may stand at the edge of the screen. */
const AT_CORNER = {
  ...STYLES,
  indicator: { ...STYLES.indicator, transform: "translate(min(50%, 12px), -50%)" },
};

/** How many new things there are, at the corner of what leads to them. */
export const NotificationBadge = ({ overflowCount = "999", children, ...rest }: Props) => (
  <Suspense fallback={children}>
    <Badge
      {...rest}
      overflowCount={Number(overflowCount)}
      className="notification-badge"
      styles={children ? AT_CORNER : STYLES}
      data-cy={`badge-count-${rest.count ?? 0}`}
    >
      {children}
    </Badge>
  </Suspense>
);
