/*
 * Checks the way of a shader from its text to a material, and the reading of PNG pictures. The
 * parser is tested on plain strings; the tests of loading write files into the shipped folder of a
 * test application and then look at both the result and the reported errors. `kSample` serves
 * both, so its numbers recur in the expected property defaults.
 */
#include "platform/rendering/shader.h"

#include <gtest/gtest.h>

#include "platform/rendering/material_source.h"
#include "platform/rendering/picture.h"
#include "platform/rendering/shader_parser.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "testing/error_of.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

// Has a comment and a blank line before the first pass, both of which the parser must skip, and
// two passes to be kept apart.
constexpr const char* kSample =
    "// A sample.\n"
    "queue transparent\n"
    "color _Tint 0.5 0.25 1 1\n"
    "float _Scale -2\n"
    "\n"
    "[pass]\n"
    "first\n"
    "[pass]\n"
    "second\n";

TEST(Shader, ParsesItsFileAndReportsBadLines) {
  const ShaderSource source = ParseShader(kSample);
  EXPECT_EQ(source.Queue, DrawQueue::Transparent);
  EXPECT_EQ(source.Properties.size(), 2U);
  EXPECT_EQ(source.Passes, (std::vector<std::string>{"first\n", "second\n"}));

  struct Case {
    const char* Text;
    const char* Error;
  };
  for (const Case& c : {
           Case{"", "line 0: [pass] is missing"},
           Case{"// note\nblend maybe\n[pass]\n", "line 2: there is no setting blend maybe"},
           Case{"float _A x\n[pass]\n", "line 1: what stands after _A is no colour or number"},
           Case{"color _A 1 2 3 4 5\n", "line 1: what stands after _A is no colour or number"},
       }) {
    EXPECT_EQ(ErrorOf([&] { ParseShader(c.Text); }), c.Error);
  }
}

TEST(Shader, IsFoundByPathAndGivesMaterialsItsPropertyDefaults) {
  TestApplication application;
  // Asked before the file exists: the failure must not be remembered, or the same call below would
  // fail too.
  EXPECT_EQ(Shader::Find("Test/Sample"), nullptr);
  const std::string folder = Folders::GetShipped() + "/resources/shaders/Test";
  Files::CreateFolder(folder);
  Files::WriteAll(folder + "/Sample.shader", AsBytes(kSample));
  // "nonsense" is read as a setting without a value, which the parser rejects.
  Files::WriteAll(folder + "/Damaged.shader", AsBytes("nonsense"));
  const Ref<Shader> shader = Shader::Find("Test/Sample");
  ASSERT_TRUE(shader);
  EXPECT_EQ(shader->GetName(), "Test/Sample");
  EXPECT_EQ(Shader::Load("shaders/Test/Sample"), shader);
  EXPECT_EQ(Shader::Find("Test/Damaged"), nullptr);
  // Only the damaged file is an error; the missing one at the start was not reported.
  EXPECT_EQ(application.GetErrors().size(), 1U);

  const int tint = Shader::GetPropertyId("_Tint");
  const int scale = Shader::GetPropertyId("_Scale");
  const int other = Shader::GetPropertyId("_Other");
  const auto material = CreateAsset<Material>(shader);
  EXPECT_TRUE(material->HasProperty(tint));
  EXPECT_FALSE(material->HasProperty(other));
  EXPECT_EQ(material->GetColor(tint).G, 0.25F);
  EXPECT_EQ(material->GetFloat(scale), -2);
  material->SetFloat(scale, 3);
  // The copy takes the value 3 that was set, not the default -2, and the later 4 must not reach
  // it.
  const auto copy = CreateAsset<Material>(*material);
  material->SetFloat(scale, 4);
  EXPECT_EQ(copy->GetFloat(scale), 3);

  const auto empty = CreateAsset<Material>(nullptr);
  empty->SetFloat(other, 5);
  EXPECT_EQ(empty->GetFloat(other), 5) << "values are kept without a shader";
  EXPECT_FALSE(empty->HasProperty(other));
}

TEST(Shader, IsOnlyLoadedFromTheShippedResources) {
  TestApplication application;
  Files::CreateFolder(Folders::GetShipped() + "/resources/shaders");
  // If this were read, the parser would complain that "there is no setting nobody may", so an
  // empty list of errors shows that it was not.
  Files::WriteAll(Folders::GetShipped() + "/secret.shader", AsBytes("nobody may read this"));
  using namespace std::string_literals;
  // From "resources/shaders", two steps up lead to the folder of the file. The second name holds a
  // zero character, at which a C function would end the path, before the added ".shader"; the `s`
  // suffix keeps that character in the string.
  for (const std::string& name : {"../../secret"s, "../../secret.shader\0"s}) {
    EXPECT_EQ(Shader::Find(name), nullptr);
  }
  EXPECT_EQ(application.GetErrors(), std::vector<std::string>()) << "they quote what was read";
}

TEST(Material, ReportsItsMissingShader) {
  PictureApplication application;
  std::vector<std::string> lines;
  const Subscription console = Console::Subscribe(
      [&](const std::string& line, const std::string&, ConsoleType) { lines.push_back(line); });
  EXPECT_FALSE(MaterialSource{"Pellix/Lamp"}.Build("glow", {})->GetShader());
  EXPECT_EQ(lines, std::vector<std::string>{"glow lacks the shader Pellix/Lamp"});
}

TEST(Picture, IsReadFromAPngFileUnlessTheFileIsTruncated) {
  const Picture picture = {2, 2, {{1, 2, 3, 4}, {5, 6, 7}, {8, 9, 10}, {11, 12, 13}}};
  const Bytes file = picture.ToPng();
  const Picture read = Picture::FromPng(file);
  EXPECT_EQ(read.Width, 2);
  EXPECT_EQ(read.Pixels, picture.Pixels);
  // A PNG file ends with a 12-byte IEND chunk that holds no pixels. Every size tried here stops
  // before the end of the chunk in front of it, so something that matters is cut off.
  for (size_t size = 0; size < file.size() - 12; size++) {
    EXPECT_TRUE(Picture::FromPng(ByteView(file).first(size)).Pixels.empty()) << size;
  }
}

}  // namespace
}  // namespace Pellix
