/** Some web hosts leave folders of this name out when a build is uploaded. */
module.exports = (asset) => ({
  ...asset,
  httpServerLocation: asset.httpServerLocation.replace('/assets/node_modules/', '/assets/packages/'),
});
