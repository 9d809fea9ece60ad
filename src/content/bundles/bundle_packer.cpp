/*
 * Turns source folders into bundle files and a catalogue that describes them. Add reads the text
 * of one folder line by line, replaces the files it names by their contents, and keeps the result
 * in memory together with its checksums. Write then resolves the dependencies, brings the output
 * folder in line with the packed bundles and saves the catalogue, so it has to come after the
 * calls of Add.
 */
#include "content/bundles/bundle_packer.h"

#include "platform/core/bundle_data.h"
#include "platform/core/checksum.h"
#include "platform/machine/files.h"
#include "services/crypto/signature.h"

namespace game {
namespace {

/// Replaces the name of a file by its packed contents, and a folder by the name and contents of each picture in it.
std::string PackWord(const std::filesystem::path& folder, const std::string& word) {
  // Two spaces in a row give an empty word. Joined to the folder it would name the folder itself,
  // and the code below would pack everything in it.
  if (word.empty()) return word;
  if (File::Exists(folder / word)) return BundleData::Write(File::ReadAllBytes(folder / word));
  if (!Directory::Exists(folder / word)) return word;
  std::string packed;
  for (const std::filesystem::path& file : Directory::Files(folder / word)) {
    packed += (packed.empty() ? "" : " ") + file.stem().string() + " " + BundleData::Write(File::ReadAllBytes(file));
  }
  return packed;
}

/// Packs the files and folders that the argument of an asset names, either as a whole or word by word.
std::string PackArgument(const std::filesystem::path& folder, const std::string& argument) {
  // The whole argument is tried first, because a file name with spaces would fall apart in the
  // loop.
  if (File::Exists(folder / argument)) return PackWord(folder, argument);
  std::string packed;
  for (std::size_t start = 0; start < argument.size();) {
    std::size_t end = std::min(argument.find(' ', start), argument.size());
    packed += PackWord(folder, argument.substr(start, end - start)) + (end < argument.size() ? " " : "");
    start = end + 1;
  }
  return packed;
}

std::uint64_t Fingerprint(std::string_view text, std::uint64_t hash) {  // FNV-1a
  for (unsigned char c : text) hash = (hash ^ c) * 0x100000001B3;
  return hash;
}

}  // namespace

void BundlePacker::Add(const Path& folder) {
  const std::string name = folder.filename().string();
  BundleEntry& bundle = Catalog.AddBundle(name);
  std::string packed;
  bool hasScenes = false;
  for (const std::string& full : File::ReadAllLines(folder / SourceFile)) {
    const std::string line = Trim(full);
    if (line.empty() || line[0] == '#') continue;
    // The minimum keeps substr in range for a line without a space; such a line ends in the
    // FormatError below.
    const std::string rest = Trim(line.substr(std::min(line.find(' '), line.size())));
    if (line.starts_with("needs ")) {
      needs.emplace_back(name, rest);
    } else if (line.starts_with("scene ")) {
      hasScenes = true;
      Catalog.AddAsset(name, rest, rest, "");
      packed += line + "\n";
    } else if (line.starts_with("asset ")) {
      const std::string path = Trim(rest.substr(0, rest.find(',')));
      Catalog.AddAsset(name, path, path, Path(path).extension().string());
      std::size_t argument = 0;  // position of the third comma, which the asset's argument follows
      // For "asset a,b,c,d" the position goes 7, 9, 11, so "d" is the argument. With fewer than
      // three commas it ends as npos, and the line is packed unchanged.
      for (int i = 0; i < 3 && argument != line.npos; ++i) argument = line.find(',', argument ? argument + 1 : 0);
      packed += argument == line.npos
                    ? line
                    : line.substr(0, argument + 1) + " " + PackArgument(folder, Trim(line.substr(argument + 1)));
      packed += "\n";
    } else {
      throw FormatError(FormatText("{0}: a line must begin with \"asset\", \"scene\" or \"needs\": {1}", name, line));
    }
  }
  if (hasScenes && packed.find("asset ") != packed.npos)
    throw FormatError("the bundle " + name + " has scenes and other assets: use two bundles");
  const std::span bytes(reinterpret_cast<const std::uint8_t*>(packed.data()), packed.size());
  bundle.Crc = Crc32(bytes);
  bundle.Sha256 = Sha256(bytes);
  bundle.Size = static_cast<std::int32_t>(packed.size());
  // Two hashes of the same text with different start values fill the 128 bits.
  bundle.SetVersionHash({Fingerprint(packed, 0xCBF29CE484222325), Fingerprint(packed, 0x84222325CBF29CE4)});
  files[bundle.FileName()] = std::move(packed);
}

void BundlePacker::AddAll(const Path& folder) {
  for (const Path& bundle : Directory::Folders(folder)) Add(bundle);
}

void BundlePacker::Write(const Path& bundleFolder, const Path& catalogueFile) {
  // Dependencies wait until here, so that folders can be added in any order. Emptying the list
  // keeps a second call from adding them again.
  for (auto& [bundle, needed] : std::exchange(needs, {})) {
    if (!Catalog.FindBundle(needed))
      throw FormatError(FormatText("the bundle {0} needs the missing bundle {1}", bundle, needed));
    Catalog.AddDependency(bundle, needed);
  }
  Directory::Create(bundleFolder);
  for (const Path& old : Directory::Files(bundleFolder)) {
    // Deletes whatever this packer did not pack, so the folder must hold nothing but bundles.
    if (!files.contains(old.filename().string())) File::Delete(old);
  }
  for (auto& [name, text] : files) {
    // A file that already has this name is taken as unchanged.
    if (!File::Exists(bundleFolder / name)) File::WriteAllText(bundleFolder / name, text);
  }
  File::WriteAllText(catalogueFile, Catalog.ToJson());
}

}  // namespace game
