/*
 * Forges one tar header in the GNU format with a stray digit and expects the reader to refuse the
 * archive.
 */
#include "services/files/archive_reader.h"

#include "services/files/tar_files.h"

using namespace game;

using ArchiveReaderTest = ServicesTest;

TEST_F(ArchiveReaderTest, RefusesStrayBytesInAHeader) {
  std::string tar = Tar({{"a", "text"}});
  // The GNU format, whose header describes gaps in a file from byte 386.
  tar.replace(257, 8, std::string("ustar  ", 8));
  tar[483] = '2';
  unsigned sum = 0;
  // The checksum counts its own 8 bytes as blanks. It is computed anew so that the stray digit,
  // not a wrong sum, causes the refusal.
  for (std::size_t i = 0; i < 512; ++i) sum += i >= 148 && i < 156 ? ' ' : static_cast<unsigned char>(tar[i]);
  std::snprintf(&tar[148], 8, "%06o", sum);
  EXPECT_THROW(
      {
        ArchiveReader archive(Gzip(tar));
        while (archive.Next()) archive.ReadText();
      },
      ArchiveException);
}
