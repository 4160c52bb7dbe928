#pragma once
#include <deque>
#include <map>

#include "client/assets/held_asset.h"
#include "client/ui/widgets/atlas/dynamic_atlas_page.h"

namespace client::DOvezu {

class DynamicImage;

// Copies textures side by side into a few pages, so that images which show them are drawn together. Each
// name has one place, which goes when everybody who asked for it has removed it.
class DynamicAtlas : public Object {
 public:
  explicit DynamicAtlas(DynamicAtlasGroup group);
  ~DynamicAtlas() override;  // with its pages

  // The key is the texture's name.
  void SetTexture(const Ref<engine::Texture>& texture, const OnCallBackTexRect& callBack);
  // Loads it. The image shows the loaded texture itself until it has its place, some frames later.
  void GetTeture(const Ref<DynamicImage>& dynamicImage, const std::string& path,
                 const std::string& name, const OnCallBackTexRect& callback);
  // What a picture is known by: the name of its file, or its whole path if another one has that name.
  std::string NameOf(const std::string& path);
  bool IsUsingTexture(const std::string& name) const;
  void RemoveTexture(const std::string& name, bool clearRange);

  int GetAtlasCount() const;  // pages
  Ref<DynamicAtlasPage> CreateNewPage();
  void Clear();
  void Release();  // with its pages
  BOOST_DESCRIBE_CLASS(DynamicAtlas, (Object), (), (), ())

 private:
  // Whether it has a place. Whoever hears of it counts as one more user.
  bool AnswerPlaced(const std::string& name, const OnCallBackTexRect& callBack);
  void OnRenderTexture(const std::string& name, const Ref<engine::Texture>& texture);
  bool OnLoad(const Ref<DynamicImage>& image, const std::string& path, const std::string& name,
              const OnCallBackTexRect& callback, const Ref<engine::Entity>& asset);

  using Areas = std::vector<Ref<IntegerRectangle>>;
  // A place of this size, which is no longer free. None for what no page can hold.
  Ref<IntegerRectangle> InsertArea(int width, int height, Out<int> index);
  void GenerateNewFreeAreas(const Ref<IntegerRectangle>& target, const Ref<DynamicAtlasPage>& page);
  // What of the area lies right, left, above and below of the divider.
  void GenerateDividedAreas(const Ref<IntegerRectangle>& divider, const Ref<IntegerRectangle>& area,
                            Areas& results);
  void FilterSelfSubAreas(Areas& areas);  // drops those inside another one

  static constexpr int padding = 4;
  int width_, height_;
  std::vector<Ref<DynamicAtlasPage>> pageList_;
  std::vector<Ref<GetTextureData>> getTextureTaskList_;
  std::map<std::string, Ref<SaveTextureData>> usingTexture_;  // by name
  std::map<std::string, std::string> paths_;                  // by the names of their files
  // What was loaded, until the atlas is cleared.
  std::map<std::string, std::deque<HeldAsset>> loaded_;
};

}  // namespace client::DOvezu
