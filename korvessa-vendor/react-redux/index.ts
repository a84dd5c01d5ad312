export * from "react-redux";
