#pragma once
#include "tools/packer/bundle.h"

namespace packer {

// The Lua chunks of a content folder, enciphered with the content key, lie in one common bundle, so
// that the client opens it once. An update leaves that bundle as it is (`common`, its file in the
// release before) and brings chunks that are new or changed in bundles of their own, which the
// client prefers. `alone` tells which had one before: they keep it, for clients that were shipped
// with it.
std::vector<Bundle> planChunks(const std::string& content, const std::string& common,
                               const std::function<bool(const std::string& bundle)>& alone);

}  // namespace packer
