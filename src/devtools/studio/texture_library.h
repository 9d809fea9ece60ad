#pragma once

#include "framework/framework.h"
#include "platform/graphics/texture.h"
#include "platform/machine/web.h"

namespace game {

/// Describes a picture in the studio's folder.
struct TextureEntry {
  std::filesystem::path Path;
  Ref<Texture2D> Texture;  // owned by the library

  std::string FileName() const { return Path.filename().string(); }
};

/// Loads the pictures for paints, one after another, from a folder next to the game.
class TextureLibrary : public Behaviour {
 public:
  static constexpr std::string_view FolderName = "studio/images";

  FIELDS(Behaviour)
  std::vector<std::filesystem::path> Files;
  std::filesystem::path Folder;
  std::shared_ptr<WebRequest> Request;
  int Index = 0;                              // index of the file that is loading
  std::vector<TextureEntry> Patterns, Masks;  // both are made from the same files
  EngineEvent<> BeforeLoad, AfterLoad;
  bool IsLoaded = false;

  void Update() override;
  void Load();   // can be called again to reload
  void Clear();  // destroys all textures

  // Returns a request that was already sent.
  static std::shared_ptr<WebRequest> RequestPicture(const std::filesystem::path& file);
  static Ref<Texture2D> PictureOf(const WebRequest& finished);  // null after an error, which is logged
  static Ref<Texture2D> CopyTexture(const Texture2D& source);
  static Ref<Texture2D> MaskFromChannels(const Texture2D& source);  // green becomes grey, red becomes alpha

 private:
  void RequestNext();
};

}  // namespace game
