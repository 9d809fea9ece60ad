// Reads any data that a server could send. Build with the preset `fuzz`, and run with the folder `protocol` next to
// this file.

#include "support/protocol_fuzz.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  test::FuzzProtocol({data, size});
  return 0;
}
