#include "client/ui/widgets/uimage_downloader.h"

#include "engine/frame/loop.h"
#include "engine/graphics/picture.h"
#include "engine/web/web.h"

namespace client::Vorn::UI {

Ref<UImageDownloader> UImageDownloader::Instance() {
  LUA_STATIC_GET(UImageDownloader, Instance);
  static auto& downloader = engine::Loop::untilEnd<Ref<UImageDownloader>>();
  if (!downloader) downloader = New<UImageDownloader>();
  return downloader;
}

void UImageDownloader::DownloadImage(const std::string& url, const Callback& callBack) {
  LUA_METHOD(DownloadImage, url, callBack);
  if (url.empty() || !callBack) return;
  Ref<engine::WebRequest> request = New<engine::WebRequest>(url);
  request->completed([request, url, callBack] {
    if (request->failed()) return;
    callBack(New<engine::PixelTexture>(engine::readPicture(request->body())), url);
  });
  request->send();
}

}  // namespace client::Vorn::UI
