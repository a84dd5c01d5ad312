import { Rate as Stars, type RateProps } from "korvessa-vendor/antd";
import { cloneElement, isValidElement, type ReactNode } from "korvessa-vendor/react";

/** Gives each star its number, which those who hear the page would else not get. */
const withNumber: RateProps["characterRender"] = (star, { index = 0 }) => {
  if (!isValidElement<{ children?: ReactNode }>(star)) return star;
  const { children } = star.props;
  if (!isValidElement<{ "aria-label"?: string }>(children)) return star;
  return cloneElement(star, {}, cloneElement(children, { "aria-label": String(index + 1) }));
};

/** The kit's stars. */
const Rate = (props: RateProps) => <Stars characterRender={withNumber} {...props} />;

export default Rate;
