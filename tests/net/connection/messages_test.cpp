// Writes every message that the game exchanges with the server. If a class fails here, one of its fields cannot be
// sent.

#include <gtest/gtest.h>

#include "net/connection/command_codec.h"
#include "net/connection/network_module.h"
#include "net/protocol/protocol.h"
#include "net/sharing/shared_types.h"

using namespace game;

namespace {

/// Returns what is wrong with the class. Returns an empty text if only a value of the new object is missing.
std::string FaultIn(std::exception_ptr error) {
  try {
    std::rethrow_exception(error);
  } catch (const CodecNotFoundException& fault) {
    return fault.Message();
  } catch (const UnsupportedEnumException& fault) {
    return fault.Message();
  } catch (const Error& other) {
    return other.Inner() ? FaultIn(other.Inner()) : std::string();
  }
}

/// Whether other classes derive from the class. Such a class need not be created itself.
bool IsBase(const ClassInfo& type) {
  for (unsigned i = 0; i < ClassCount(); ++i) {
    if (&ClassAt(i) != &type && ClassAt(i).Is(type)) return true;
  }
  return false;
}

}  // namespace

TEST(Messages, EveryMessageCanBeSent) {
  Protocol protocol;
  NetworkSetup::RegisterGameCodecs(protocol);
  CommandCodec(nullptr).Init(protocol);
  SharedTypeRegistrar(protocol).RegisterAll();
  int count = 0;
  for (unsigned i = 0; i < ClassCount(); ++i) {
    const ClassInfo& type = ClassAt(i);
    if (!SharedTypeRegistrar::IsShareable(type) || IsBase(type)) continue;
    if (!type.Make) {
      ADD_FAILURE() << type.Name << " lacks REGISTER";
      continue;
    }
    ProtocolBuffer buffer;
    try {
      protocol.WriteObject(buffer, ObjectPointer(type.Create()));
    } catch (const Error&) {
      EXPECT_EQ(FaultIn(std::current_exception()), "") << type.Name;
    }
    ++count;
  }
  EXPECT_GT(count, 4);
}
