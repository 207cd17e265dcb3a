/*
 * Builds real content from small tables and samples single pixels of the finished portrait. This
 * covers the crop, the depth order and the cache in one go, since each look rewrites the model and
 * builds again in the same content folder.
 */
#include <gtest/gtest.h>

#include "core/vantor.h"
#include "platform/ui/sprite.h"
#include "testing/test_content.h"

namespace Vantor {
namespace {

/// A giant of three boxes. `head`: the colour of its head.
std::string DescribeGiant(const std::string& head) {
  // The body reaches from 0 to 5.5 and the head from there to 6.5. The blue plate touches the back
  // of the head, away from the camera.
  return R"([Bones: entries] | Bone | Parent | Position
giant | hips | | 0 3 0
      | head | hips | 0 3 0

[Shapes: entries] | Bone | Size | Center | Color
giant | hips | 2 5.5 1 | 0 -0.25 0 | coat
      | head | 1 1 1   | | skin
      | head | 0.6 0.6 0.2 | 0 0 -0.6 | coat

[Materials] | Shader
paint | Pellix/Lit

[Models] | Body | Material
giant | giant | paint

[Colors] | Value
coat | 0 0 1
skin | )" +
         head;
}

TEST(Studio, CropsAPortraitAroundTheHeadAndRedrawsItWhenTheModelChanges) {
  const TestApplication application;
  TestContent content;
  content.Write("ui/atlas_a/a.table",
                "[Portraits] | Model | Size | Frame\nface | giant | 40 40 | Bust");
  const auto look = [&](const std::string& head, int x, int y) {
    content.Write("art/a/a.table", DescribeGiant(head));
    EXPECT_EQ(content.Build(), std::vector<std::string>());
    const auto bundle = content.Open("atlas_a.assetbundle");
    const Ref<Sprite> sprite = As<Sprite>(bundle->ReadNow("face"));
    const Color32 pixel = As<PixelTexture>(sprite->GetTexture())
                              ->GetPixel(static_cast<int>(sprite->GetPart().X) + x,
                                         static_cast<int>(sprite->GetPart().Y) + y);
    bundle->Destroy();
    return pixel.A == 0    ? "clear"
           : pixel.R > 150 ? "red"
           : pixel.G > 150 ? "green"
           : pixel.B > 100 ? "blue"
                           : "dark";
  };
  // The `Bust` shows heights from 5.03 to 6.58 on 40 pixels. Row 26 is thus near 6.06, in the
  // head, and row 2 near 5.13, in the body.
  EXPECT_STREQ(look("1 0 0", 20, 26), "red") << "what is behind the head stays hidden";
  EXPECT_STREQ(look("1 0 0", 20, 2), "blue");
  EXPECT_STREQ(look("1 0 0", 1, 38), "clear");
  EXPECT_STREQ(look("0 1 0", 20, 26), "green") << "not the picture in the cache";
}

}  // namespace
}  // namespace Vantor
