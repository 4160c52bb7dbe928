#pragma once

namespace client {

// Something was downloaded: loads the assets that were missing and are there now, for those who still want them
// (`HeldAsset`).
void LoadAwaitedAssets();

}  // namespace client
