#pragma once
#include <string>

#include "client/core/object.h"

namespace engine {
class Texture;
}

namespace client::Vorn::UI {

// Fetches pictures from the network.
class UImageDownloader : public Object {
 public:
  using Callback = Delegate<void(Ref<engine::Texture> texture, std::string url)>;

  static Ref<UImageDownloader> Instance();
  void DownloadImage(const std::string& url, const Callback& callBack);
  BOOST_DESCRIBE_CLASS(UImageDownloader, (Object), (), (), ())
};

}  // namespace client::Vorn::UI
