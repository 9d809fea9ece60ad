// Anything that a server could send. Built with the preset `fuzz`; run it with the folder `protocol` beside this file.

#include "framework/needs/log.h"
#include "support/protocol_fuzz.h"

/// The logging service is no part of this program.
game::ILog& game::Log::LoggerFor(const ClassInfo&) {
  static struct : ILog {
    bool IsEnabled(LogLevel) const override { return true; }
    void Write(LogLevel, std::string_view, std::exception_ptr) override {}
  } silent;
  return silent;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  test::FuzzProtocol({data, size});
  return 0;
}
