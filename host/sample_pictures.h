#pragma once
#include <memory>

#include "host/options.h"
#include "tests/peers/content_server.h"

namespace host {

// Serves the folder "pictures" of the content, as a web server would, and tells the rules where, by the
// environment's PICTURE_SERVER. It lives as long as the answer is kept; none without a network.
std::unique_ptr<ContentServer> startSamplePictures(const Options& options);

}  // namespace host
