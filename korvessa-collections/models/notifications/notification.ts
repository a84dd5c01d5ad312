import { collectedRecordOf } from "korvessa-collections/models/record";
import notificationSchema from "korvessa-schema/models/notifications/notification";

/** Something that a member is told inside the app. */
export default class Notification extends collectedRecordOf(notificationSchema) {}
