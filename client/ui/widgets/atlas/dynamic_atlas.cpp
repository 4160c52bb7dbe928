/*
 * Gives textures their places on the pages of one atlas and counts who uses them. GetTeture loads
 * a picture, lets the image show it as it is, and leaves an action that later calls SetTexture,
 * which draws the texture into a free area and calls back with the place. A name in usingTexture_
 * has such a place, and referenceCount tells how many callbacks were given it. Each of them needs
 * one RemoveTexture under the same name before the area becomes free.
 */
#include "client/ui/widgets/atlas/dynamic_atlas.h"

#include "client/assets/asset_reference.h"
#include "client/assets/awaited_assets.h"
#include "client/core/logger.h"
#include "client/core/text/ustring.h"
#include "client/ui/widgets/atlas/dynamic_atlas_mgr.h"
#include "client/ui/widgets/atlas/dynamic_image.h"
#include "client/ui/widgets/atlas/dynamic_update_mgr.h"
#include "engine/base/log.h"

namespace client::DOvezu {

using engine::Log;
using engine::Rect;
using engine::Texture;

// height_ is copied from width_, so width_ must stay declared before it. Pages are therefore
// square.
DynamicAtlas::DynamicAtlas(DynamicAtlasGroup group)
    : width_(static_cast<int>(group)), height_(width_) {
  LUA_CONSTRUCTOR(DynamicAtlas, group);
  CreateNewPage();
}

// After Release both lists are empty, so nothing is released twice.
DynamicAtlas::~DynamicAtlas() {
  for (const auto& [name, place] : usingTexture_) {
    if (place->assetReference) place->assetReference->Release();
  }
  for (const Ref<DynamicAtlasPage>& page : pageList_) page->Release();
}

// Places of textures in the atlas

void DynamicAtlas::SetTexture(const Ref<Texture>& texture, const OnCallBackTexRect& callBack) {
  LUA_METHOD(SetTexture, texture, callBack);
  // A texture as large as a page still fits, since the search can do without padding: 1024 by 1024
  // fills an empty page of 1024.
  if (!texture || texture->width > width_ || texture->height > height_) {
    Log::info(texture ? "Texture is too big" : "Texture is Null");
    return callBack(none, {}, "");
  }
  const std::string name = texture->name();
  if (AnswerPlaced(name, callBack)) return;
  Ref<GetTextureData> request = DynamicAtlasMgr::Instance()->AllocateGetTextureData();
  request->name = name;
  request->callback = callBack;
  getTextureTaskList_.push_back(request);
  OnRenderTexture(name, texture);
}

// Without a callback this only tells whether the name has a place, and nobody is counted. The
// count rises before the callback runs, so a callback that removes the texture again finds itself
// counted.
bool DynamicAtlas::AnswerPlaced(const std::string& name, const OnCallBackTexRect& callBack) {
  LUA_METHOD(AnswerPlaced, name, callBack);
  auto placed = usingTexture_.find(name);
  if (placed == usingTexture_.end()) return false;
  if (!callBack) return true;
  Ref<SaveTextureData> place = placed->second;
  ++place->referenceCount;
  callBack(pageList_.at(place->texIndex)->texture(), place->rect, name);
  return true;
}

void DynamicAtlas::OnRenderTexture(const std::string& name, const Ref<Texture>& texture) {
  LUA_METHOD(OnRenderTexture, name, texture);
  Ref<SaveTextureData> place;
  Ref<engine::RenderTexture> page;
  if (texture) {
    int index = -1;
    Ref<IntegerRectangle> area = InsertArea(texture->width, texture->height, index);
    if (!area) return Log::error("No Area");
    pageList_.at(index)->AddTexture(area->x, area->y, texture, name);
    place = DynamicAtlasMgr::Instance()->AllocateSaveTextureData();
    place->texIndex = index;
    // The place has the texture's own size. The padding kept free beside it is not part of it.
    place->rect = {static_cast<float>(area->x), static_cast<float>(area->y),
                   static_cast<float>(texture->width), static_cast<float>(texture->height)};
    DynamicAtlasMgr::Instance()->ReleaseIntegerRectangle(area);
    usingTexture_[name] = place;
    page = pageList_.at(index)->texture();
  }
  // The callback is copied first, because ReleaseGetTextureData empties the record. The request
  // has left the list before its callback runs, since that may call SetTexture again. Without a
  // texture, the callback gets no page and an empty rectangle.
  while (!getTextureTaskList_.empty()) {
    Ref<GetTextureData> request = getTextureTaskList_.back();
    getTextureTaskList_.pop_back();
    OnCallBackTexRect callback = request->callback;
    bool wanted = request->name == name;
    DynamicAtlasMgr::Instance()->ReleaseGetTextureData(request);
    if (!wanted) continue;
    if (place) ++place->referenceCount;
    callback(page, place ? place->rect : Rect(), name);
  }
}

// The first path with a file name keeps the short name. After "ui/a/Icon" has become "icon",
// "ui/b/Icon" becomes "ui/b/icon", while "ui/a/Icon" still gives "icon". A path without a slash is
// its own file name, as rfind then gives npos, and npos + 1 is 0.
std::string DynamicAtlas::NameOf(const std::string& path) {
  LUA_METHOD(NameOf, path);
  const std::string whole = UString::ToLowerFast(path);
  const std::string file = whole.substr(whole.rfind('/') + 1);
  return paths_.try_emplace(file, whole).first->second == whole ? file : whole;
}

bool DynamicAtlas::IsUsingTexture(const std::string& name) const {
  LUA_METHOD(IsUsingTexture, name);
  return usingTexture_.contains(name);
}

void DynamicAtlas::RemoveTexture(const std::string& name, bool clearRange) {
  LUA_METHOD(RemoveTexture, name, clearRange);
  auto placed = usingTexture_.find(name);
  if (placed == usingTexture_.end()) return;
  Ref<SaveTextureData> place = placed->second;
  // The last user leaves the count at 0. A reused record relies on that, since OnRenderTexture
  // counts up from what it finds there.
  if (--place->referenceCount > 0) return;
  usingTexture_.erase(placed);
  if (auto reference = std::exchange(place->assetReference, none)) reference->Release();
  const Rect& rect = place->rect;
  Ref<DynamicAtlasMgr> records = DynamicAtlasMgr::Instance();
  Ref<DynamicAtlasPage> page = pageList_.at(place->texIndex);
  page->AddFreeArea(records->AllocateIntegerRectangle(engine::toInt(rect.x), engine::toInt(rect.y),
                                                      engine::toInt(rect.width),
                                                      engine::toInt(rect.height)));
  // The texture was erased from usingTexture_ above, so it doesn't count as a neighbour here. Once
  // the page is empty, FreeAll replaces the pieces, including the one just added, by one whole
  // area.
  bool isEmpty = std::ranges::none_of(usingTexture_, [&page](const auto& other) {
    return other.second->texIndex == page->index();
  });
  if (isEmpty) page->FreeAll();
  records->ReleaseSaveTextureData(place);
}

// Loading of textures

void DynamicAtlas::GetTeture(const Ref<DynamicImage>& dynamicImage, const std::string& path,
                             const std::string& name, const OnCallBackTexRect& callback) {
  LUA_METHOD(GetTeture, dynamicImage, path, name, callback);
  if (AnswerPlaced(name, callback)) return;
  // The image is held weakly, so a slow load doesn't keep a closed screen's image alive. OnLoad
  // gets none if it is gone.
  auto arrive = [this, path, name, callback,
                 image = Weak<DynamicImage>(dynamicImage)](const Ref<engine::Entity>& asset) {
    return OnLoad(image, path, name, callback, asset);
  };
  // Adding to a map or to the end of a deque doesn't move the other elements, so the slots of
  // earlier loads stay where they are.
  LoadNowOrInTurn(loaded_[name].emplace_back(), path, this, arrive);
}

// Takes a loaded texture. False when the asset is no picture.
bool DynamicAtlas::OnLoad(const Ref<DynamicImage>& image, const std::string& path,
                          const std::string& name, const OnCallBackTexRect& callback,
                          const Ref<engine::Entity>& asset) {
  LUA_METHOD(OnLoad, image, path, name, callback, asset);
  if (!asset) return false;
  Ref<Texture> texture = refCast<Texture>(asset);
  // A RenderTexture is refused as well, since the image would take it for a page and believe that
  // its picture has a place.
  if (!texture || refCast<engine::RenderTexture>(asset)) {
    Log::error("Failed To load Texture:" + path);
    callback(none, {}, "");
    return false;
  }
  // The image had asked for the same picture twice.
  if (!image || (image->placed_ && image->texName == name)) return true;
  texture->setName(UString::ToLowerFast(texture->name()));
  // The image divides the rectangle by the size of the atlas, so the atlas's full size stands for
  // the whole texture, whatever its own size. With 1024, it shows the part from 1/1024 to
  // 1023/1024.
  callback(texture, {0, 0, static_cast<float>(width_), static_cast<float>(height_)}, name);
  // If the image shows another picture by now, this one gets no place, since nobody would ever give
  // it back.
  if (!image || image->texName != name) return true;
  // The action runs later, so it checks again that the atlas lives and that the image still wants
  // this picture. It holds a bare pointer to the image, which is why the image withdraws its
  // action when it is destroyed. SetTexture files the place under the texture's own name, so that
  // must first become the name which RemoveTexture will be given.
  auto place = [=, self = Weak<DynamicAtlas>(Ref(this)), image = image.get()] {
    if (!self || image->texName != name) return;
    texture->setName(name);
    self->SetTexture(texture, callback);
  };
  Ref<DynamicUpdateMgr> updates = DynamicUpdateMgr::Instance();
  // An earlier action of this image is withdrawn before its record is overwritten, because the
  // record is what RemoveAction is given to find it.
  updates->RemoveAction(name, image->action);
  image->action = {image, place};
  updates->AddAction(name, image->action);
  return true;
}

// Pages of the atlas

int DynamicAtlas::GetAtlasCount() const {
  LUA_METHOD(GetAtlasCount);
  return static_cast<int>(pageList_.size());
}

// The index is the count before the page is added, so it equals the page's position in pageList_.
// Places store this index and look their page up by it.
Ref<DynamicAtlasPage> DynamicAtlas::CreateNewPage() {
  LUA_METHOD(CreateNewPage);
  auto page = New<DynamicAtlasPage>(GetAtlasCount(), width_, height_);
  DynamicAtlasMgr::Instance()->DebugLog(width_);
  pageList_.push_back(page);
  return page;
}

// The map is emptied before the references are released. paths_ stays, so NameOf gives the same
// names afterwards.
void DynamicAtlas::Clear() {
  LUA_METHOD(Clear);
  for (const auto& [name, place] : std::exchange(usingTexture_, {})) {
    if (place->assetReference) place->assetReference->Release();
  }
  getTextureTaskList_.clear();
  loaded_.clear();
}

void DynamicAtlas::Release() {
  LUA_METHOD(Release);
  Clear();
  for (const Ref<DynamicAtlasPage>& page : std::exchange(pageList_, {})) page->Release();
}

}  // namespace client::DOvezu
