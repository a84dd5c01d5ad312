// Deployment clusters, compared with the public setting `clusterName`.
export const CLUSTER_US1 = "us1";
export const CLUSTER_STAGING1 = "staging1";
export const CLUSTER_DEV1 = "dev1";
