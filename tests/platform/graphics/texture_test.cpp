/*
 * Checks pixel storage, image decoding and the other kinds of texture: render textures, sprites
 * and cube maps. Decoder tests encode a small picture or unpack the JPEG text, damage the bytes
 * and pass them to LoadImage, which resizes the texture to fit the picture or turns it into an 8 x
 * 8 error texture. Sealed repairs the checksums of a damaged PNG, so that the damage gets past the
 * checksum test and reaches the code behind it. Errors that are logged instead of thrown have to
 * be announced with ExpectErrors.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <random>

#include "platform/core/checksum.h"
#include "platform/graphics/graphics.h"
#include "platform/graphics/testing.h"
#include "platform/machine/files.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

using Bytes = std::vector<std::uint8_t>;

// 8 x 4 pixels: red above, blue below.
constexpr std::string_view jpeg =
    "ffd8ffe000104a46494600010100000100010000ffdb0084000302020302020303030304030304050805050404050a070706080c0a0c"
    "0c0b0a0b0b0d0e12100d0e110e0b0b1016101113141515150c0f1718161418121415140103040405040509050509140d0b0d14141414"
    "14141414141414141414141414141414141414141414141414141414141414141414141414141414141414141414ffc0001108000400"
    "0803012200021101031101ffc401a20000010501010101010100000000000000000102030405060708090a0b10000201030302040305"
    "0504040000017d01020300041105122131410613516107227114328191a1082342b1c11552d1f02433627282090a161718191a252627"
    "28292a3435363738393a434445464748494a535455565758595a636465666768696a737475767778797a838485868788898a92939495"
    "969798999aa2a3a4a5a6a7a8a9aab2b3b4b5b6b7b8b9bac2c3c4c5c6c7c8c9cad2d3d4d5d6d7d8d9dae1e2e3e4e5e6e7e8e9eaf1f2f3"
    "f4f5f6f7f8f9fa0100030101010101010101010000000000000102030405060708090a0b110002010204040304070504040001027700"
    "0102031104052131061241510761711322328108144291a1b1c109233352f0156272d10a162434e125f11718191a262728292a353637"
    "38393a434445464748494a535455565758595a636465666768696a737475767778797a82838485868788898a92939495969798999aa2"
    "a3a4a5a6a7a8a9aab2b3b4b5b6b7b8b9bac2c3c4c5c6c7c8c9cad2d3d4d5d6d7d8d9dae2e3e4e5e6e7e8e9eaf2f3f4f5f6f7f8f9faff"
    "da000c03010002110311003f00f85ffe13cd77fe7fbff20c7ffc4d1ff09e6bbff3fdff009063ff00e26b9fa2bfd1bff51384bfe85386"
    "ff00c114bff9131ff5cf89ff00e8675fff000754ff00e48fffd9";

// Reads two digits per byte, so the text needs an even length: a single digit at the end would
// become a byte of its own.
Bytes FromHex(std::string_view text) {
  Bytes bytes;
  for (std::size_t i = 0; i < text.size(); i += 2) {
    bytes.push_back(static_cast<std::uint8_t>(std::stoi(std::string(text.substr(i, 2)), nullptr, 16)));
  }
  return bytes;
}

class TextureTest : public testing::Test {
 protected:
  Runtime runtime;
};

/// Returns the PNG with corrected checksums, so that the decoder reads invalid contents, too.
Bytes Sealed(Bytes png) {
  constexpr std::size_t signature = 8, frame = 12;  // bytes of length, type and checksum of a chunk
  // Here at is the start of a chunk. The loop goes on while at least an empty chunk fits, so a
  // file shorter than that comes back unchanged.
  for (std::size_t at = signature; at + frame <= png.size();) {
    std::size_t length = 0;
    // The length is stored with its highest byte first: 0, 0, 1, 2 gives 258.
    for (std::size_t i = 0; i < 4; ++i) length = length << 8 | png[at + i];
    // A damaged length can point past the end. The rest is then left as it is, since the next
    // chunk cannot be found.
    if (at + frame + length > png.size()) break;
    // The checksum covers the type and the contents but not the length, so it starts 4 bytes into
    // the chunk.
    std::uint32_t sum = Crc32(std::span(png).subspan(at + 4, 4 + length));
    at += frame + length;
    // Now at is the end of the chunk, and the checksum is written backwards from there, lowest
    // byte first. That leaves the highest byte in front, as PNG requires.
    for (std::size_t i = 1; i <= 4; ++i, sum >>= 8) png[at - i] = sum & 255;
  }
  return png;
}

}  // namespace

TEST_F(TextureTest, ColoursAreLimitedToTheFormat) {
  // Has one channel above 1 and one below 0, to show which formats limit their values.
  const Color given(1.5f, 0.5f, -1, 0.25f);
  // The same colour after rounding to bytes: 0.5 * 255 = 127.5 becomes 128, and 0.25 * 255 = 63.75
  // becomes 64.
  const Color bytes(1, 128 / 255.0f, 0, 64 / 255.0f);
  struct Case {
    // Kept is the colour that is read back, with 1 for channels the format does not store. Raw is
    // the expected order of bytes; if it is empty, the bytes are not compared.
    TextureFormat Format;
    Color Kept;
    Bytes Raw;
  };
  for (auto& [format, kept, raw] : std::vector<Case>{
           {TextureFormat::Alpha8, {1, 1, 1, bytes.A}, {64}},
           {TextureFormat::RGB24, {1, bytes.G, 0, 1}, {255, 128, 0}},
           {TextureFormat::RGBA32, bytes, {255, 128, 0, 64}},
           {TextureFormat::ARGB32, bytes, {64, 255, 128, 0}},
           {TextureFormat::BGRA32, bytes, {0, 128, 255, 64}},
           {TextureFormat::RGBAHalf, given, {}},
       }) {
    auto texture = New<Texture2D>(1, 1, format, false);
    texture->SetPixel(0, 0, given);
    EXPECT_TRUE(texture->GetPixel(0, 0).Equals(kept)) << static_cast<int>(format);
    if (!raw.empty()) {
      EXPECT_EQ(texture->RawData(), raw);
    }
    // The raw bytes alone have to restore the same colour in a second texture.
    auto copy = New<Texture2D>(1, 1, format, false);
    copy->SetRawData(texture->RawData());
    EXPECT_TRUE(copy->GetPixel(0, 0).Equals(kept)) << static_cast<int>(format);
  }
}

TEST_F(TextureTest, WrapsClampsAndBlendsPixels) {
  auto texture = New<Texture2D>(4, 1, TextureFormat::RGBAHalf);
  // The red value equals the column, so a result shows which pixels were read.
  texture->SetPixels(std::vector<Color>{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}});
  // Repeating takes column -1 to 3 and row 7 to the single row 0.
  EXPECT_EQ(texture->GetPixel(-1, 7).R, 3);
  // Pixel centres lie at half steps: 0.5 * 4 - 0.5 = 1.5, halfway between columns 1 and 2.
  // Position 0 gives -0.5, halfway between column 3 and column 0, so (3 + 0) / 2 is also 1.5.
  EXPECT_EQ(texture->GetPixelBilinear(0.5f, 0.5f).R, 1.5f);
  EXPECT_EQ(texture->GetPixelBilinear(0, 0).R, 1.5f) << "the position is between the last and the first pixel";
  texture->WrapMode = WrapMode::Clamp;
  EXPECT_EQ(texture->GetPixel(-1, 7).R, 0);
  EXPECT_EQ(texture->GetPixelBilinear(0, 0).R, 0);
  EXPECT_EQ(texture->GetPixelBilinear(1e30f, 0).R, 0) << "the position does not fit into an integer";
  EXPECT_THROW(texture->SetPixels(std::vector<Color>(3)), ArgumentError);
  // The widths are 4, 2 and 1.
  EXPECT_EQ(texture->MipmapCount(), 3);

  // A width of 0 is logged as one error and does not throw.
  New<Texture2D>(0, 5);
  test::ExpectErrors(1);
}

TEST_F(TextureTest, ReadsWhatItWroteAndJpegs) {
  auto original = New<Texture2D>(3, 2);
  // The first pixel is nearly transparent. Its small colour values would be lost if the encoder
  // multiplied them by alpha.
  original->SetPixels32(
      std::vector<Color32>{{1, 2, 3, 4}, {5, 6, 7}, {8, 9, 10}, {11, 12, 13}, {14, 15, 16}, {17, 18, 19}});
  // Starts with another size, because LoadImage has to adopt the size of the picture.
  auto read = New<Texture2D>(2, 2);
  ASSERT_TRUE(read->LoadImage(original->EncodeToPng()));
  EXPECT_EQ(read->Width(), 3);
  EXPECT_EQ(read->GetPixels32(), original->GetPixels32());

  ASSERT_TRUE(read->LoadImage(FromHex(jpeg), true));
  EXPECT_EQ(Vector2(8, 4), Vector2(static_cast<float>(read->Width()), static_cast<float>(read->Height())));
  EXPECT_GT(read->GetPixel(0, 3).R, 0.9f) << "row 0 is at the bottom";
  EXPECT_GT(read->GetPixel(0, 0).B, 0.9f);
  EXPECT_FALSE(read->IsReadable());
}

TEST_F(TextureTest, IsLoadedFromBundles) {
  auto folder = std::filesystem::temp_directory_path() / "graphics_bundle_test";
  Directory::Create(folder);
  // Removes the folder on every way out of the test, also when a check throws.
  ScopeExit clean([&] { Directory::DeleteTree(folder); });
  File::WriteAllBytes(folder / "red.png", New<Texture2D>(3, 5)->EncodeToPng());
  // The asset is requested as Skins/Red, but the loaded texture takes its name from the file,
  // red.png.
  File::WriteAllText(folder / "skins", "asset Skins/Red, Texture2D, Picture, red.png");
  auto request = AssetBundle::LoadFromFileAsync(folder / "skins");
  // The request is finished after one frame, and its bundle can be used from then on.
  runtime.Frame(0.1f);
  Ref<Object> skin = request->AssetBundle->LoadAsset("Skins/Red", ClassOf<Texture2D>());
  EXPECT_EQ(skin->ToText(), "red (Texture2D)");
  EXPECT_EQ(Cast<Texture2D>(*skin).Height(), 5);
}

TEST_F(TextureTest, UsesTheErrorTextureForInvalidFiles) {
  Bytes png = New<Texture2D>(1, 1)->EncodeToPng(), huge = png;
  // The signature takes 8 bytes, and the length and type of the first chunk take 4 each, so the
  // width starts at 16. Setting its second byte turns 1 into 65536 + 1.
  constexpr std::size_t widthInHeader = 16;
  huge[widthInHeader + 1] = 1;                           // 65,537 pixels wide
  Bytes wide = New<Texture2D>(16385, 1)->EncodeToPng();  // a valid file, but wider than allowed
  Bytes photo = FromHex(jpeg);
  // Covers no data, a JPEG without its end, a foreign format, a PNG cut off after its header and
  // two pictures that are too wide. The changed width needs Sealed, or the checksum would be the
  // reason for the refusal.
  for (const Bytes& file : {Bytes{}, Bytes(photo.begin(), photo.end() - 20), Bytes{'G', 'I', 'F'},
                            Bytes(png.begin(), png.begin() + 40), Sealed(huge), wide}) {
    auto texture = New<Texture2D>(2, 2);
    // The name and settings differ from the defaults, so the checks below show that a failed load
    // resets them.
    texture->SetName("photo");
    texture->WrapMode = WrapMode::Clamp;
    texture->AnisoLevel = 4;
    EXPECT_FALSE(texture->LoadImage(file));
    EXPECT_EQ(texture->Name(), "");
    EXPECT_EQ(texture->Width(), 8);
    EXPECT_EQ(texture->Height(), 8);
    EXPECT_EQ(texture->WrapMode, WrapMode::Repeat);
    EXPECT_EQ(texture->AnisoLevel, 1);
  }
}

TEST_F(TextureTest, SurvivesDamagedFiles) {
  // The fixed seed repeats the same damage on each run, so a failure can be reproduced.
  std::mt19937 random(7);
  auto noise = New<Texture2D>(40, 30);
  // The column runs past the width and wraps around: i = 45 sets column 5 of row 1.
  for (int i = 0; i < 40 * 30; ++i) noise->SetPixel(i, i / 40, Color32(random() & 255, random() & 255, random() & 255));
  auto texture = New<Texture2D>(2, 2);
  for (const Bytes& whole : {noise->EncodeToPng(), FromHex(jpeg)}) {
    int refused = 0;
    for (int i = 0; i < 400; ++i) {
      Bytes file = whole;
      // Changes up to 7 bytes. With none changed and nothing cut off, the file is still valid, so
      // both outcomes occur.
      for (auto changes = random() % 8; changes > 0; --changes) file[random() % file.size()] = random() & 255;
      if (random() % 4 == 0) file.resize(random() % file.size());
      // The second byte of a PNG is P. Every second damaged PNG gets correct checksums and so
      // tests the decoder behind them, while the others test the checksums too.
      bool isRead = texture->LoadImage(whole[1] == 'P' && i % 2 ? Sealed(file) : file);
      refused += !isRead;
      // Whatever the result, the pixels have to match the reported size. A refused file leaves the
      // error texture, which is 8 wide.
      ASSERT_EQ(texture->GetPixels().size(), static_cast<std::size_t>(texture->Width() * texture->Height()));
      ASSERT_TRUE(isRead || texture->Width() == 8);
    }
    // Makes sure that enough of the 400 files were really refused.
    EXPECT_GT(refused, 20);
  }
}

TEST_F(TextureTest, DoesNotAllocateTheClaimedSizeOfAFile) {
  Bytes file = New<Texture2D>(8, 8)->EncodeToPng();
  const Bytes text = FromHex("710000107a5458746b65790000789c0300000000");  // a compressed text that claims 1.9 GB
  // The header ends at byte 33: 8 for the signature, 12 for the frame of the chunk and 13 for its
  // contents.
  file.insert(file.begin() + 33, text.begin(), text.end());                // after the header
  EXPECT_FALSE(New<Texture2D>(2, 2)->LoadImage(file));
  file.resize(33 + 8);  // the file ends after the claimed size
  EXPECT_FALSE(New<Texture2D>(2, 2)->LoadImage(file));
  rusage used{};
  // Reads the peak of the whole process, so memory that was already freed counts as well. The
  // limit is about half of the claimed size.
  getrusage(RUSAGE_SELF, &used);
  EXPECT_LT(used.ru_maxrss, 1000000) << "kB";
}

TEST_F(TextureTest, IgnoresBytesAfterAPicture) {
  Bytes file = New<Texture2D>(8, 8)->EncodeToPng();
  file.insert(file.end(), 30, 0xFF);
  EXPECT_TRUE(New<Texture2D>(2, 2)->LoadImage(file));
}

TEST_F(TextureTest, RefusesAPictureWithTooManyPasses) {
  // One pass comes first and three follow for each frequency: 20 gives 61 passes, which are
  // accepted, and 63 gives 190, which are refused.
  for (int frequencies : {20, 63}) {
    // A grey JPEG of 8 x 8 pixels with three passes for each frequency.
    std::string file = "ffd8ffdb004300" + std::string(128, '1') + "ffc2000b080008000801011100";
    file += "ffc400140001" + std::string(30, '0') + "00ffc400141001" + std::string(30, '0') + "00";
    auto pass = [&](int frequency, const char* bits) {
      // The number is written twice, as the first and the last frequency of the pass, so a pass
      // covers a single one.
      const std::string at = FormatNumber(frequency, "x2");
      file += "ffda0008010100" + at + at + bits + "7f";
    };
    pass(0, "00");
    for (int i = 1; i <= frequencies; ++i) {
      for (const char* bits : {"02", "21", "10"}) pass(i, bits);
    }
    EXPECT_EQ(New<Texture2D>(2, 2)->LoadImage(FromHex(file + "ffd9")), frequencies == 20);
  }
}

TEST_F(TextureTest, TemporariesAreReleasedOnce) {
  auto texture = RenderTexture::GetTemporary(4, 4);
  EXPECT_FALSE(texture->IsCreated());
  Graphics::Blit({}, texture);
  EXPECT_TRUE(texture->IsCreated()) << "drawing into a texture creates it";
  runtime.Frame(0.1f);
  // The end of a frame does not release a temporary texture; its user has to do that.
  EXPECT_EQ(OpenTemporaries(), 1);
  RenderTexture::ReleaseTemporary(texture);
  // Releasing an empty reference is ignored without a message. The one expected error comes from
  // the second release of the same texture.
  RenderTexture::ReleaseTemporary({});
  EXPECT_EQ(OpenTemporaries(), 0);
  RenderTexture::ReleaseTemporary(texture);
  test::ExpectErrors(1);
}

TEST_F(TextureTest, ReadsTheColourOfTheLastClear) {
  auto target = New<RenderTexture>(4, 4, 0);
  RenderTexture::SetActive(target);
  Graphics::Clear(true, true, Color::Green);
  // The second argument decides whether the colour is cleared. It is false here, so the green
  // stays.
  Graphics::Clear(true, false, Color::Red);
  auto copy = New<Texture2D>(3, 3);
  // Copies to column 1, row 2. Most of the 4 x 4 area falls outside the 3 x 3 texture and is cut
  // off, and row 1 keeps the white of a new texture.
  copy->ReadPixels({0, 0, 4, 4}, 1, 2);
  EXPECT_EQ(copy->GetPixel(1, 2), Color::Green);
  EXPECT_EQ(copy->GetPixel(2, 1), Color::White) << "the pixel is outside of the area that was read";
}

TEST_F(TextureTest, SpritesHaveTheirAreaOfTheTexture) {
  // The area spans x from 10 to 50 of 100 and y from 10 to 30 of 50, which gives the outer values
  // 0.1, 0.2, 0.5 and 0.6. The border takes 5 from the left, 10 from the right and 5 from the top,
  // so the inner area ends at 40 / 100 = 0.4 and 25 / 50 = 0.5.
  auto sprite = Sprite::Create(New<Texture2D>(100, 50), {10, 10, 40, 20}, {0.5f, 0}, 100, {5, 0, 10, 5});
  // The pivot is given as a share of the area and returned in pixels: 0.5 * 40 = 20.
  EXPECT_EQ(sprite->Pivot(), Vector2(20, 0));
  EXPECT_EQ(sprite->OuterUv(), Vector4(0.1f, 0.2f, 0.5f, 0.6f));
  EXPECT_EQ(sprite->InnerUv(), Vector4(0.15f, 0.2f, 0.4f, 0.5f));
  EXPECT_EQ(Object::Instantiate(sprite)->OuterUv(), sprite->OuterUv());
}

TEST_F(TextureTest, CubemapsHaveSixFacesOnEachLevel) {
  auto sky = New<Cubemap>(4);
  EXPECT_EQ(sky->MipmapCount(), 3);
  // Level 1 is 2 x 2, so a face takes 4 pixels there. Level 0 keeps its 16.
  sky->SetPixels(std::vector<Color>(4, Color::Red), 5, 1);
  EXPECT_EQ(sky->GetPixels(5, 1).front(), Color::Red);
  EXPECT_EQ(sky->GetPixels(5, 0).size(), 16u);
  // Faces run from 0 to 5 and levels from 0 to 2, so 6 and 3 are the first invalid values.
  EXPECT_THROW(sky->GetPixels(6), IndexError);
  EXPECT_THROW(sky->GetPixels(0, 3), IndexError);
}
