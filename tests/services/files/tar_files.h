/*
 * Builds tar and gzip files in memory, byte by byte, without checking the names or links it is
 * given. The result of Tar can go straight into Gzip, since both work on a std::string.
 */
#pragma once

#include "platform/core/checksum.h"
#include "services/services_test.h"

namespace game {

struct Entry {
  std::string Name, Body;
  char Type = '0';  // 1 hard link, 2 symbolic link, 5 folder
  std::string LinksTo = {};
};

/// Returns a tar archive whose entries can have any names, also malicious ones.
inline std::string Tar(const std::vector<Entry>& entries) {
  std::string tar;
  for (const Entry& entry : entries) {
    std::string head(512, '\0');
    auto put = [&](std::size_t at, const std::string& text) { head.replace(at, text.size(), text); };
    char size[12];
    std::snprintf(size, sizeof size, "%011zo", entry.Body.size());
    put(0, entry.Name);
    put(100, "0000644");
    put(124, size);
    put(136, "00000000000");
    // The checksum counts its own field as eight spaces, so they must be in place before the sum.
    // The seven bytes written over them later leave the last space standing.
    put(148, "        ");
    put(156, std::string(1, entry.Type));
    put(157, entry.LinksTo);
    put(257, std::string("ustar\00000", 8));
    unsigned sum = 0;
    for (unsigned char c : head) sum += c;
    char text[8];
    std::snprintf(text, sizeof text, "%06o", sum);
    put(148, std::string(text, 7));
    // Contents are padded to whole blocks of 512 bytes: 600 bytes get 424 more, 512 bytes get
    // none.
    tar += head + entry.Body + std::string((512 - entry.Body.size() % 512) % 512, '\0');
  }
  return tar + std::string(1024, '\0');
}

/// Returns a gzip file with uncompressed contents.
inline std::vector<std::uint8_t> Gzip(const std::string& text) {
  std::vector<std::uint8_t> file{0x1f, 0x8b, 8, 0, 0, 0, 0, 0, 0, 3, 1};
  auto put = [&](std::uint32_t number, int bytes) {
    for (int i = 0; i < bytes; ++i) file.push_back(static_cast<std::uint8_t>(number >> 8 * i));
  };
  // The length and its complement take two bytes each, low byte first, so the text must be shorter
  // than 65536 bytes.
  put(text.size(), 2);
  put(~text.size(), 2);
  file.insert(file.end(), text.begin(), text.end());
  put(Crc32(std::span(reinterpret_cast<const std::uint8_t*>(text.data()), text.size())), 4);
  put(text.size(), 4);
  return file;
}

}  // namespace game
