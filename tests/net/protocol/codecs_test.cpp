// Tests the bytes that are sent for each type of field.

#include <cmath>

#include "net/protocol/member_attributes.h"
#include "net/protocol/shared_marker.h"
#include "net/protocol/value_codecs.h"
#include "net/protocol/wire.h"

using namespace game;

namespace {

// The underlying type decides whether an enum can be sent: this one travels as one byte, while
// Wide, based on int, is refused.
enum class Gear : std::uint8_t { Neutral, Fifth = 5 };
enum class Wide { One = 1 };

// The fields are declared against the order of their names, so the bytes show which order is used.
struct Point {
  std::int16_t B = 0, A = 0;
  RECORD(B, A)
};
// A type that contains itself lets a test nest values as deeply as it likes.
struct Tree {
  std::vector<Tree> Branches;
  RECORD(Branches)
};

struct Cargo : Described, SharedMarker {
  static constexpr std::int64_t Uid = 7;
  std::int8_t Weight = 0;
  FIELDS(Described, Weight)
};
// Its fields are sent together with the inherited one, sorted by name: Load, Name, Weight.
struct Livestock : Cargo {
  static constexpr std::int64_t Uid = 8;
  std::optional<std::string> Name;
  std::optional<std::shared_ptr<Cargo>> Load;
  FIELDS(Cargo, Name, Load)
};
struct Unmarked : Described {};
// It has the same number as Cargo on purpose, so that registering both must fail.
struct Impostor : Described, SharedMarker {
  static constexpr std::int64_t Uid = 7;
};
REGISTER(Cargo);
REGISTER(Livestock);
REGISTER(Impostor);

struct Letter : Described {
  std::int8_t A = 1, B = 2, C = 3, New = 4;
  FIELDS(Described, A, B, C, New)
};
struct StampedLetter : Letter {
  std::int8_t AStamp = 5;
  FIELDS(Letter, AStamp)
};
// Fields with an order come first, here C and then B. The others follow by name, those of the base
// and the derived class mixed.
PROTOCOL_ORDER(Letter, C, 1);
PROTOCOL_ORDER(Letter, B, 2);
PROTOCOL_MIN_VERSION(Letter, New, 1);

class Codecs : public testing::Test {
 protected:
  Codecs() { protocol.Register(ClassOf<Cargo>()), protocol.Register(ClassOf<Livestock>()); }

  template <class T>
  std::string Written(const T& value) {
    // The buffer then holds this value alone, which Read relies on when it is called next.
    buffer.Clear();
    protocol.GetCodec<T>().Encode(buffer, &value);
    return Hex(buffer);
  }
  template <class T>
  T Read() {
    buffer.Rewind();
    T value{};
    protocol.GetCodec<T>().DecodeInto(buffer, &value);
    EXPECT_EQ(buffer.Stream.Left(), 0u);
    return value;
  }
  /// Writes a value, reads it again, and writes the result. Both times, the bytes must be `wire`.
  template <class T>
  void Travels(const T& value, const std::string& wire) {
    EXPECT_EQ(Written(value), wire);
    // Read runs before Written clears the buffer, because arguments are evaluated before the call.
    // Comparing bytes also means that the type needs no operator ==.
    EXPECT_EQ(Written(Read<T>()), wire);
  }

  Protocol protocol;
  ProtocolBuffer buffer;
};

}  // namespace

TEST_F(Codecs, ValuesAreWrittenAndReadBack) {
  Travels(true, "01");
  Travels<std::int8_t>(-2, "FE");
  Travels<std::uint8_t>(200, "C8");
  Travels<std::int16_t>(258, "01 02");
  Travels<std::int32_t>(1, "00 00 00 01");
  Travels<std::int32_t>(-2, "FF FF FF FE");
  Travels<std::int64_t>(-2, "FF FF FF FF FF FF FF FE");
  Travels(1.0f, "3F 80 00 00");
  Travels(1.0, "3F F0 00 00 00 00 00 00");
  Travels(u'a', "61");
  Travels(u'é', "C3 A9");
  Travels(u'€', "E2 82 AC");
  Travels(std::string("abc"), "03 61 62 63");
  Travels(std::string(), "00");
  Travels(Gear::Fifth, "05");
  // Ticks last 100 nanoseconds, and the large constant is the start of 1970. Ten million ticks are
  // one second, sent as 1000 milliseconds, or 0x3E8.
  Travels(DateTime{621355968000000000 + 10000000}, "00 00 00 00 00 00 03 E8");
  EXPECT_EQ(Written(DateTime{621355968000000000 - 5000}), "00 00 00 00 00 00 00 00");  // half a millisecond before 1970
  // The byte FF is not valid UTF-8 and is replaced by the three bytes of U+FFFD, so the length
  // grows from 3 to 5.
  EXPECT_EQ(Written(std::string("a\xFFz")), "05 61 EF BF BD 7A");
  EXPECT_THROW(Written(Wide::One), UnsupportedEnumException);
  // Half of a surrogate pair has no form in UTF-8.
  EXPECT_THROW(Written(u'\xD800'), ArgumentError);
  EXPECT_THROW(Written(std::uint32_t(1)), CodecNotFoundException);
  EXPECT_THROW(Written(std::vector<std::uint32_t>(1)), CodecNotFoundException);
  EXPECT_THROW(Written(std::vector<std::uint32_t>(1)), CodecNotFoundException);  // same error when repeated
}

TEST_F(Codecs, ContainersAreWrittenAndReadBack) {
  Travels(std::vector<std::int32_t>(), "00");
  Travels(std::vector<std::int32_t>{1, 2}, "02 00 00 00 01 00 00 00 02");
  // Each element has a bit, where 1 means that there is no value. The empty element counts towards
  // the 3 but adds no byte.
  Travels(std::vector<std::optional<std::string>>{"a", std::nullopt, "b"}, "010 03 01 61 01 62");
  Travels(OrderedMap<std::int32_t, bool>{{1, true}}, "01 00 00 00 01 01");
  Travels(OrderedSet<std::int8_t>{3, 1, 2}, "03 03 01 02");
  Travels(std::optional<std::int32_t>(), "1");
  Travels(std::optional<std::int8_t>(4), "0 04");
  Travels(Point{1, 2}, "00 02 00 01");  // fields in the order of their names
  // The root has two branches: the first has none, and the second has one that is empty itself.
  Travels(Tree{{Tree(), Tree{{Tree()}}}}, "02 00 01 00");
}

TEST_F(Codecs, FieldsFollowTheirProtocolOrder) {
  auto written = [](int version) {
    Protocol protocol;
    protocol.ProtocolVersion = version;
    ProtocolBuffer buffer;
    ObjectPointer letter = std::make_shared<StampedLetter>();
    protocol.GetCodec(ClassOf<StampedLetter>()).Encode(buffer, &letter);
    return Hex(buffer);
  };
  // These are C, B, A and AStamp. New is left out below version 1 and comes last from then on.
  EXPECT_EQ(written(0), "03 02 01 05");
  EXPECT_EQ(written(1), "03 02 01 05 04");
}

TEST_F(Codecs, CountsTakeOneToThreeBytes) {
  // The highest bits of the first byte tell the length: 0 for one byte, 10 for two, 11 for three.
  // So 300, or 0x12C, becomes 81 2C. Three bytes leave 22 bits for the value, which makes 4194303
  // the largest.
  for (auto [value, wire] : std::initializer_list<std::pair<int, std::string>>{{0, "00"},
                                                                               {127, "7F"},
                                                                               {128, "80 80"},
                                                                               {300, "81 2C"},
                                                                               {16383, "BF FF"},
                                                                               {16384, "C0 40 00"},
                                                                               {4194303, "FF FF FF"}}) {
    MemoryCodecStream stream;
    VarInt::Write(stream, value);
    EXPECT_EQ(Hex(stream), wire);
    stream.Rewind();
    EXPECT_EQ(VarInt::Read(stream.Reader()), value);
  }
  MemoryCodecStream stream;
  EXPECT_THROW(VarInt::Write(stream, 4194304), IndexError);
  EXPECT_THROW(VarInt::Write(stream, -1), IndexError);
}

TEST_F(Codecs, InfiniteNumbersAndNanAreCounted) {
  EXPECT_EQ(Written(INFINITY), "7F 80 00 00");
  EXPECT_TRUE(std::isinf(Read<float>()));
  EXPECT_EQ(FloatCodec::EncodedNonFinite.Get(), 1);
  EXPECT_EQ(FloatCodec::DecodedNonFinite.Get(), 1);
}

TEST_F(Codecs, ObjectsAreWrittenWithTheirClass) {
  // Written through a pointer to Cargo, the object still carries the number of its real class, 8.
  // After that come FF 00, the counts 2 and 4, the bits as 80, then the name and the weight.
  auto animal = std::make_shared<Livestock>();
  animal->Weight = 5;
  animal->Name = "Bo";
  // The client writes the fields as a block, which here has two bits (no load, a name) and four bytes.
  EXPECT_EQ(Written(std::shared_ptr<Cargo>(animal)),
            "00 00 00 00 00 00 00 08 FF 00 00 00 00 02 00 00 00 04 80 02 42 6F 05");

  // The server writes no block: the two bits go into the buffer's own bits and the fields follow
  // the number directly. The client's protocol must read this form.
  Protocol server(ProtocolSide::Server);
  ProtocolBuffer sent;
  server.WriteObject(sent, animal);
  EXPECT_EQ(Hex(sent), "10 00 00 00 00 00 00 00 08 02 42 6F 05");
  sent.Rewind();
  auto read = std::dynamic_pointer_cast<Livestock>(protocol.ReadObject(sent));
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Weight, 5);
  EXPECT_EQ(read->Name, "Bo");

  Travels(&ClassOf<Cargo>(), "00 00 00 00 00 00 00 07");
  EXPECT_THROW(Written(std::shared_ptr<Cargo>()), ArgumentNullError);
  EXPECT_THROW(Written(std::shared_ptr<Described>(new Unmarked)), MissingTypeUidException);
}

TEST_F(Codecs, TwoClassesCannotHaveTheSameNumber) {
  // Registering the same class again is allowed, as the fixture has already done it once. Only
  // another class with the number 7 is refused.
  protocol.Register(ClassOf<Cargo>());
  EXPECT_THROW(protocol.Register(ClassOf<Impostor>()), DuplicateTypeUidException);
  EXPECT_THROW(protocol.TypeByUid(9), UnregisteredTypeUidException);
}

TEST_F(Codecs, DamagedValuesAreRefused) {
  auto read = [&]<class T>(T value, std::vector<std::uint8_t> bytes, std::string_view bits = "") {
    buffer.Clear();
    buffer.Stream.Write(bytes.data(), bytes.size());
    buffer.Rewind();
    for (char bit : bits) buffer.Bits.WriteBit(bit == '1');
    protocol.GetCodec<T>().DecodeInto(buffer, &value);
  };
  EXPECT_THROW(read(std::int32_t(), {1, 2, 3}), EndOfStreamException);
  EXPECT_NO_THROW(read(std::string(), {5, 'a'})) << "an incomplete text is shortened";
  // The count promises 4194303 elements, but only one byte follows, so reading must end at the
  // missing data.
  EXPECT_THROW(read(std::vector<std::int8_t>(), {0xFF, 0xFF, 0xFF, 1}), EndOfStreamException);  // 4 million elements
  EXPECT_THROW(read(OrderedMap<std::int8_t, std::int8_t>(), {2, 1, 1, 1, 1}), DuplicateKeyError);
  EXPECT_THROW(read(std::optional<bool>(), {1}), EndOfStreamException);  // the bit is missing
  // The number 7 belongs to Cargo, which is not a Livestock.
  EXPECT_THROW(read(std::shared_ptr<Livestock>(), {0, 0, 0, 0, 0, 0, 0, 7, 1}), InvalidCastError);

  try {
    read(std::vector<std::int16_t>(), {3, 0, 1, 0});
    ADD_FAILURE() << "half of the second element is missing";
  } catch (const Error& error) {
    // The message counts elements from 1, and the first one, 00 01, was complete.
    EXPECT_EQ(error.Message(), "cannot read element 2 of 3");
  }

  // Nests 10,000 objects of the class Cargo.
  std::vector<std::uint8_t> nested;
  // Each number 8 starts a Livestock, and its bit 0 says that a load follows, which is the next
  // object. Reading must end with an error before the nesting uses up the stack.
  for (int i = 0; i < 10000; ++i) nested.insert(nested.end(), {0, 0, 0, 0, 0, 0, 0, 8});
  EXPECT_THROW(read(std::shared_ptr<Cargo>(), nested, std::string(10000, '0')), Error);
  // Each byte 1 announces one branch, so this is the same danger without bits or classes.
  std::vector<std::uint8_t> trees(100000, 1);
  EXPECT_THROW(read(Tree(), trees), Error);
}
