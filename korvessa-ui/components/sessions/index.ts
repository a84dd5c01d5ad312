export { LoginForm as default } from "korvessa-ui/components/sessions/new";
