/*
 * Loads one VehiclePaint for each preset folder and fills in its textures as the picture requests
 * finish. Load reads the documents and starts the requests, Update polls them, and FinishIfDone
 * sets IsLoaded and raises Changed once both pending maps are empty. Folders and Paints are
 * parallel lists, so they must grow together. PresetDropdown fills its options from Folders each
 * time Changed is raised.
 */
#include "devtools/studio/preset_library.h"

#include "devtools/studio/texture_library.h"
#include "platform/machine/files.h"
#include "services/application/app_platform.h"
#include "services/config/yaml_text.h"

namespace game {
namespace {

std::filesystem::path PresetsFolder() { return AppPlatform::InstallDirectory() / PresetLibrary::FolderName; }

void CollectPictures(OrderedMap<std::shared_ptr<WebRequest>, Ref<VehiclePaint>>& pending,
                     Ref<Texture> VehiclePaint::* field, Ref<Texture2D> (*convert)(const Texture2D&)) {
  for (const std::shared_ptr<WebRequest>& request : pending.Keys()) {
    if (!request->IsDone()) continue;
    // A failed picture leaves the field unchanged, but its request is still removed below.
    // Otherwise the map would never become empty and loading would not finish.
    if (const Ref<Texture2D> picture = TextureLibrary::PictureOf(*request))
      (*pending.At(request)).*field = convert(*picture);
    pending.Remove(request);
  }
}

}  // namespace

bool PresetLibrary::Load() {
  // Must be reset first: FinishIfDone does nothing while it is true, and LoadedFolders gives null
  // while it is false.
  IsLoaded = false;
  hasBegun = true;
  Folders.clear();
  Paints.clear();
  PendingPatterns.clear();
  PendingMasks.clear();
  // Without the folder nothing is pending, so the library counts as loaded and empty.
  if (!Directory::Exists(PresetsFolder())) return FinishIfDone();
  for (const Path& folder : Directory::Folders(PresetsFolder())) {
    // An Error in one folder is logged, and the loop goes on with the next.
    try {
      LoadPreset(folder);
    } catch (const Error& error) {
      Debug::LogWarning(FormatText("Cannot load the preset {0}: {1}", folder.string(), error.Message()));
    }
  }
  return FinishIfDone();
}

void PresetLibrary::LoadPreset(const Path& folder) {
  const std::shared_ptr<ConfigMap> document = ReadPresetFile(folder);
  if (!document) return;
  const PaintPreset preset = PaintPreset::Read(*document);
  // Checked before the paint is created, so a skipped preset leaves no entry in either list.
  if (!ImageAvailable(folder, preset.PatternFile) || !ImageAvailable(folder, preset.MaskFile)) return;

  const Ref<VehiclePaint> paint = GameObject::Create("PresetPaint")->AddComponent<VehiclePaint>();
  Folders.push_back(folder.string());
  Paints.push_back(paint);
  preset.Values.WriteTo(*paint);
  if (!preset.PatternFile.empty())
    PendingPatterns.Add(TextureLibrary::RequestPicture(folder / preset.PatternFile), paint);
  if (!preset.MaskFile.empty()) PendingMasks.Add(TextureLibrary::RequestPicture(folder / preset.MaskFile), paint);
}

std::shared_ptr<ConfigMap> PresetLibrary::ReadPresetFile(const Path& folder) {
  const Path file = folder / PaintPreset::FileName;
  return File::Exists(file) ? ParseYaml(File::ReadAllText(file), file.string()) : nullptr;
}

bool PresetLibrary::ImageAvailable(const Path& folder, const std::string& name) {
  if (name.empty() || File::Exists(folder / name)) return true;
  Debug::LogWarning("Preset skipped, its picture is missing: " + (folder / name).string());
  return false;
}

void PresetLibrary::Update() {
  // FinishIfDone runs before the pictures are collected, so Changed is raised one Update after the
  // last picture was taken. Before Load, hasBegun keeps the empty maps from counting as a finished
  // load.
  if (IsLoaded || !hasBegun || FinishIfDone()) return;
  CollectPictures(PendingPatterns, &VehiclePaint::PatternTexture, &TextureLibrary::CopyTexture);
  CollectPictures(PendingMasks, &VehiclePaint::SecondTexture, &TextureLibrary::MaskFromChannels);
}

// Returns true only for the call that completes the load; later calls return false, so Changed is
// not raised again from here.
bool PresetLibrary::FinishIfDone() {
  if (IsLoaded || !PendingPatterns.empty() || !PendingMasks.empty()) return false;
  IsLoaded = true;
  if (!Changed.IsEmpty()) Debug::Log("The presets are loaded");
  Changed.Invoke();
  return true;
}

// Changed makes a listening dropdown refill and go back to option 0, so SelectLast selects the new
// preset only if it is called after Add.
void PresetLibrary::Add(std::string folder, const Ref<VehiclePaint>& paint) {
  Folders.push_back(std::move(folder));
  Paints.push_back(paint);
  Changed.Invoke();
}

PresetLibrary::Path PresetLibrary::CreatePresetFolder() {
  const std::string stamp = FormatDate(WallClock::Local(), "yyyy-MM-dd_HH-mm-ss");
  Path folder = PresetsFolder() / stamp;
  // replace_filename swaps the whole last part of the path, so the numbers do not pile up: after
  // "stamp" come "stamp_2" and "stamp_3".
  for (int number = 2; Directory::Exists(folder); ++number)
    folder.replace_filename(FormatText("{0}_{1}", stamp, number));
  Directory::Create(folder);
  return folder;
}

void PresetDropdown::Start() {
  // The library may have raised Changed before this listener was added.
  if (Library->IsLoaded) Fill();
  Library->Changed.AddListener(this, &PresetDropdown::Fill);
}

void PresetDropdown::Fill() {
  Dropdown->ClearOptions();
  Dropdown->Options.push_back({std::string(NothingChosen)});
  if (const std::vector<std::string>* folders = Library->LoadedFolders()) Dropdown->AddOptions(*folders);
  Dropdown->SetValue(0);
  Dropdown->RefreshShownValue();
}

void PresetDropdown::SelectLast() {
  Dropdown->SetValue(static_cast<int>(Dropdown->Options.size()) - 1);
  Dropdown->RefreshShownValue();
}

}  // namespace game
