/*
 * Defines four widget configurations that each add one optional address to the common one. They
 * share a single field definition, so a rule added to `address` applies to all four networks.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";

/** What a social network shows under an address. */
const address = { type: String, optional: true } as const;

export const FacebookPageSchema = widgetConfigSchema.extend(schema({ facebookPageUrl: address }));
export const FacebookPostSchema = widgetConfigSchema.extend(schema({ facebookPostUrl: address }));
export const InstagramPostSchema = widgetConfigSchema.extend(schema({ instagramPostUrl: address }));
export const TwitterTimelineSchema = widgetConfigSchema.extend(schema({ twitterWidgetUrl: address }));
