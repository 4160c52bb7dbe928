#pragma once
#include <deque>
#include <map>

#include "client/assets/held_asset.h"
#include "client/ui/widgets/atlas/dynamic_atlas_page.h"

namespace client::DOvezu {

class DynamicImage;

// Copies textures side by side into a few pages, so that images which show them are drawn together.
// Each texture has one place by its name, which is freed when everybody who asked for it has
// removed it.
class DynamicAtlas : public Object {
 public:
  explicit DynamicAtlas(DynamicAtlasGroup group);
  ~DynamicAtlas() override;  // releases the atlas's textures and pages

  // Puts a texture into the atlas, and calls back with its place there. The texture is known by its
  // name.
  void SetTexture(const Ref<engine::Texture>& texture, const OnCallBackTexRect& callBack);
  // Loads a texture and puts it into the atlas. The image shows the loaded texture itself until
  // that has its place, some frames later.
  void GetTeture(const Ref<DynamicImage>& dynamicImage, const std::string& path,
                 const std::string& name, const OnCallBackTexRect& callback);
  // The name of a picture in the atlas: that of its file, or its whole path if another picture's
  // file has that name.
  std::string NameOf(const std::string& path);
  bool IsUsingTexture(const std::string& name) const;
  void RemoveTexture(const std::string& name, bool clearRange);

  int GetAtlasCount() const;  // the number of the atlas's pages
  Ref<DynamicAtlasPage> CreateNewPage();
  void Clear();
  void Release();  // releases the atlas with its pages
  BOOST_DESCRIBE_CLASS(DynamicAtlas, (Object), (), (), ())

 private:
  // Calls back with a texture's place, if it has one. The caller then counts as one more user.
  bool AnswerPlaced(const std::string& name, const OnCallBackTexRect& callBack);
  void OnRenderTexture(const std::string& name, const Ref<engine::Texture>& texture);
  bool OnLoad(const Ref<DynamicImage>& image, const std::string& path, const std::string& name,
              const OnCallBackTexRect& callback, const Ref<engine::Entity>& asset);

  using Areas = std::vector<Ref<IntegerRectangle>>;
  // Takes a free area of this size. None when no page can hold it.
  Ref<IntegerRectangle> InsertArea(int width, int height, Out<int> index);
  void GenerateNewFreeAreas(const Ref<IntegerRectangle>& target, const Ref<DynamicAtlasPage>& page);
  // Cuts the divider out of an area: the results lie right, left, above and below of it.
  void GenerateDividedAreas(const Ref<IntegerRectangle>& divider, const Ref<IntegerRectangle>& area,
                            Areas& results);
  void FilterSelfSubAreas(Areas& areas);  // drops areas that lie inside another one

  static constexpr int padding = 4;
  int width_, height_;
  std::vector<Ref<DynamicAtlasPage>> pageList_;
  std::vector<Ref<GetTextureData>> getTextureTaskList_;
  std::map<std::string, Ref<SaveTextureData>> usingTexture_;  // places of textures, by their names
  std::map<std::string, std::string> paths_;  // paths of pictures, by the names of their files
  // Loaded textures, kept until the atlas is cleared.
  std::map<std::string, std::deque<HeldAsset>> loaded_;
};

}  // namespace client::DOvezu
