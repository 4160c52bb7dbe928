/*
 * Shows a texture from a resource path or a network address. Either request ends in Show, which
 * hands the texture to setTexture; that drops the pending request and both names, so Show puts the
 * names back. Rows and columns wait in sheet_ until a texture is set or TakeSheet is called
 * directly. A copy repeats its original's request in wake, and after onDestroy ClearTexture does
 * nothing more.
 */
#include "client/ui/widgets/uraw_image.h"

#include "client/ui/widgets/inative_size.h"
#include "client/ui/widgets/ubuiltin_material.h"
#include "client/ui/widgets/uimage_downloader.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::Color;
using engine::Texture;

void URawImage::SetTexture(const std::string& path, bool needNativeSize) {
  LUA_METHOD(SetTexture, path, needNativeSize);
  if (path == curResPath) return;
  curUrl.clear();
  wish_ = none;
  curResPath = path;
  needNativeSize_ = needNativeSize;
  // This state is complete before the load starts, because the callback changes loads_ and
  // curResPath itself, even if it runs within the call.
  hasAsked_ = loads_ = true;
  image_.LoadUnpaced(path, this, [=, this](const Ref<engine::Entity>& asset) {
    loads_ = !asset;
    curResPath = asset ? path : "";  // a missing texture may be asked for again
    return !asset || Show(asset, needNativeSize);
  });
}

bool URawImage::Show(const Ref<engine::Entity>& asset, bool needNativeSize) {
  LUA_METHOD(Show, asset, needNativeSize);
  Ref<Texture> texture = refCast<Texture>(asset);
  if (!texture) return false;
  // Copies are needed, since setTexture clears both members.
  const std::string path = curResPath, url = curUrl;
  setTexture(texture);
  curResPath = path;
  curUrl = url;
  if (needNativeSize) setNativeSize();
  return true;
}

void URawImage::SetTextureWithAnim(const std::string& path, bool needNativeSize, bool isAnim,
                                   int row, int column) {
  LUA_METHOD(SetTextureWithAnim, path, needNativeSize, isAnim, row, column);
  sheet_ = isAnim ? engine::Vec2i{row, column} : engine::Vec2i{};
  // The grid has to be stored by now: a texture that arrives within this call takes it up in
  // setTexture.
  SetTexture(path, needNativeSize);
  // Otherwise the former texture still shows, without rows and columns.
  if (!loads_ || !texture()) TakeSheet();
}

void URawImage::TakeSheet() {
  LUA_METHOD(TakeSheet);
  // Empties sheet_, so a grid is applied once and later textures leave the material alone.
  const std::optional<engine::Vec2i> grid = std::exchange(sheet_, {});
  if (!grid) return;
  if (*grid == engine::Vec2i()) {
    if (lastMaterial_) setMaterial(std::exchange(lastMaterial_, none));
    return;
  }
  Ref<engine::Material> sheet = UBuiltinMaterial::animBuiltinGraphicMaterial();
  if (!sheet) return;
  // Only the first sheet saves the former material. A second one would save the sheet's material
  // instead, and the image could never get its own back.
  if (!lastMaterial_) {
    lastMaterial_ = material();
    setMaterial(sheet);
  }
  sheet->set("_row", grid->x);
  sheet->set("_column", grid->y);
}

void URawImage::SetNetTexture(const std::string& url, bool needNativeSize) {
  LUA_METHOD(SetNetTexture, url, needNativeSize);
  Ref<UImageDownloader> downloader = UImageDownloader::Instance();
  // A picture that has failed is asked for again, since the connection may be back.
  if (url.empty() || (url == curUrl && (texture() || downloader->IsUnderWay(url)))) return;
  // Has to come before the new request is noted, since it clears curUrl and wish_.
  ClearTexture(true);
  curUrl = url;
  needNativeSize_ = needNativeSize;
  hasAsked_ = true;
  // Each request gets its own object, so replacing or dropping it ends that request while the
  // image lives on.
  wish_ = New<Object>();
  downloader->DownloadImage(
      url, {wish_, [this, needNativeSize](const Ref<Texture>& texture, const std::string&) {
              Show(texture, needNativeSize);
            }});
}

void URawImage::ClearTexture(bool clearTex) {
  LUA_METHOD(ClearTexture, clearTex);
  if (destroyed_) return;
  curResPath.clear();
  curUrl.clear();
  wish_ = none;
  image_.Release();
  if (clearTex) setTexture(none);
}

void URawImage::SetGray(bool gray, float alpha) {
  LUA_METHOD(SetGray, gray, alpha);
  gray_.Set(gray);
  markVertices();
  // A colour of all zeros means that none has been noted yet, so the present one is taken.
  if (origin == Color{0, 0, 0, 0}) origin = color();
  // Calls the base class, since the override would store the faded colour as origin. White at
  // alpha 0.5 shows as (1, 1, 1, 0.5), and white returns when gray ends.
  RawImage::setColor(gray && alpha < 1 ? Color{origin.r, origin.g, origin.b, alpha} : origin);
}

void URawImage::CacheUIRawImagePath() { LUA_METHOD(CacheUIRawImagePath); }

void URawImage::setColor(const Color& color) {
  LUA_METHOD(setColor, color);
  origin = color;
  RawImage::setColor(color);
}

Ref<engine::Material> URawImage::material() const {
  LUA_GET(material);
  Ref<engine::Material> own = RawImage::material();
  return own ? own : UBuiltinMaterial::defaultBuiltinGraphicMaterial();
}

Ref<engine::Texture> URawImage::mainTexture() const {
  LUA_GET(mainTexture);
  return RawImage::mainTexture();
}

void URawImage::setNativeSize() {
  LUA_METHOD(setNativeSize);
  RawImage::setNativeSize();
  Ref<Texture> shown = texture();
  if (!shown) return;
  // Effects that change the size a picture needs, such as UMirrorMesh, get the texture's size
  // after the base class has set it, and so have the last word.
  for (const auto& effect : object()->all<INativeSize>()) {
    effect->SetNativeSize(static_cast<float>(shown->width), static_cast<float>(shown->height));
  }
}

void URawImage::setTexture(const Ref<Texture>& texture) {
  LUA_METHOD(setTexture, texture);
  curResPath.clear();
  curUrl.clear();
  wish_ = none;
  image_.Cancel();
  loads_ = false;
  RawImage::setTexture(texture);
  // Comes last, so that the grid takes effect together with the texture it was told for.
  TakeSheet();
}

void URawImage::buildMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(buildMesh, mesh);
  if (!texture()) return;  // the texture may still load
  RawImage::buildMesh(mesh);
  gray_.Write(mesh);
}

// A copy shows the texture of its original, also one that still has to arrive, and however soon the
// original goes.
void URawImage::wake() {
  LUA_METHOD(wake);
  if (hasAsked_) return;
  // The member is emptied first, or SetTexture would take the path for one already asked for and
  // return. The same goes for an address that is still under way for the original.
  if (!curResPath.empty()) SetTexture(std::exchange(curResPath, ""), needNativeSize_);
  if (!curUrl.empty() && !texture()) SetNetTexture(std::exchange(curUrl, ""), needNativeSize_);
}

void URawImage::onDestroy() {
  LUA_METHOD(onDestroy);
  // Must run before destroyed_ is set, which would make it return at once.
  ClearTexture(true);
  destroyed_ = true;
}

REGISTER_TYPE(URawImage);

}  // namespace client::Vorn::UI
