// Anything that a server could send. Built with the preset `fuzz`; run it with the folder `protocol` beside this file.

#include "support/protocol_fuzz.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  test::FuzzProtocol({data, size});
  return 0;
}
