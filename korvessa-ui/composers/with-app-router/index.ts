export { withAppRouter, default } from "korvessa-ui/composers/with-app-router/with-app-router";
