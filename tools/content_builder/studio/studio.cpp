/*
 * Turns table rows into orders for pictures. Models are looked up in the opened bundles and put on
 * a stage, a shot adds camera and light, and `Order` joins both into a recipe and a function that
 * takes the photo later. The recipe is made of hashed meshes and textures and of plain values, so
 * it changes with them. Bundles and scenery must be added before a row that uses them is ordered.
 * Stages only point into the bundles, which stay open until the destructor.
 */
#include "studio/studio.h"

#include <algorithm>

#include "camera_input/rendering/scene_gi_data.h"
#include "platform/animation/animation_clip.h"
#include "platform/blueprints/record_bytes.h"
#include "platform/math/trigonometry.h"
#include "platform/rendering/mesh.h"
#include "platform/system/crypto.h"

namespace Vantor {

using Pellix::Affine;
using Pellix::Quaternion;
using Pellix::Ref;
using Pellix::Vector3;

PELLIX_ENUM(PortraitFrame, Whole, Half, Bust, Head);

namespace {

Vector3 GetLight(const Pellix::Color& color) { return {color.R, color.G, color.B}; }

Affine Stand(const Vector3& position, float turn, float scale = 1) {
  return Affine::Place(position, Quaternion::FromEuler({0, turn, 0}), Vector3::One() * scale);
}

/// The part of a figure that a portrait shows. Frames other than `Whole` are measured in heads:
/// figures range from a goose to a giant.
Pellix::Bounds GetFramed(const Stage& stage, PortraitFrame frame) {
  const Pellix::Bounds head = stage.GetBounds("head");
  // Without a head of some height, a portrait falls back to the whole figure, with a margin of a
  // tenth.
  if (frame == PortraitFrame::Whole || head.HalfSize.Y <= 0) {
    const Pellix::Bounds all = stage.GetBounds();
    return {all.Center, all.HalfSize * 1.1F};
  }
  // The head's height, but at most 21% of the figure's, so that a tall hat doesn't count as face.
  // For a figure 6 high whose head and hat measure 2, this is 1.26, and a `Bust` is 1.95 high.
  const float size = std::min(head.HalfSize.Y * 2, stage.GetBounds().HalfSize.Y * 0.42F);
  const float height = size * (frame == PortraitFrame::Head   ? 1.22F
                               : frame == PortraitFrame::Bust ? 1.55F
                                                              : 3.1F);
  // A tall hat leaves less room for the chest, but doesn't shrink the face. The frame `Head` cuts
  // the hat off.
  const float hat = frame == PortraitFrame::Head ? size : head.HalfSize.Y * 2;
  // Measured up from the lower end of the head. If that is at 4 in the same example, a `Bust` ends
  // at 4 + 2 + 0.1 = 6.1, and a `Head` at 4 + 1.26 + 0.1 = 5.36.
  const float top = head.Center.Y - head.HalfSize.Y + hat + size * 0.08F;
  const float bottom = top - height;
  return {{head.Center.X, (top + bottom) / 2, head.Center.Z}, {0, (top - bottom) / 2, 0}};
}

// Appends raw memory, so the values must contain their data themselves. A pointer would add an
// address, which can differ in each run.
void AppendValues(std::string& recipe, const auto&... values) {
  (recipe.append(reinterpret_cast<const char*>(&values), sizeof(values)), ...);
}

}  // namespace

Studio::~Studio() {
  for (const Ref<Pellix::Bundle>& bundle : bundles_) bundle->Destroy();
}

void Studio::AddArt(const Pellix::Bytes& bundle) {
  bundles_.push_back(Pellix::Bundle::OpenBytes(bundle, "art"));
}

void Studio::AddScenery(const std::string& map, const std::string& model, const Affine& place) {
  maps_[map].emplace_back(model, place);
}

template <class T>
Ref<T> Studio::Find(const std::string& name) const {
  // Bundles are searched in the order in which they were added, so the first one with a fitting
  // asset wins.
  for (const Ref<Pellix::Bundle>& bundle : bundles_) {
    if (const Ref<T> found = Pellix::As<T>(bundle->ReadNow(name))) return found;
  }
  return nullptr;
}

bool Studio::Place(const std::string& model, const Affine& place, const ArtRow& row,
                   Stage& stage) const {
  const auto object = Find<Pellix::SceneObject>(model);
  const auto pose = Find<Pellix::AnimationClip>(row.GetText("Pose"));
  if (!object) row.Report("there is no model " + model);
  // A named clip that is missing is reported, but the model still joins the stage without a pose,
  // and the result stays true.
  if (!pose && !row.GetText("Pose").empty()) row.Report("there is no clip " + row.GetText("Pose"));
  if (object) stage.Add(*object, place, pose.Get());
  return object != nullptr;
}

std::optional<PictureOrder> Studio::OrderPortrait(const ArtRow& row, int width, int height) {
  // The camera looks along -z, into the faces. Further models stand behind the first one, or in the
  // frame `Whole` small in front of it.
  Stage stage;
  Pellix::Bounds framed;
  const Quaternion turn = Quaternion::FromEuler({row.Get<float>("Tilt"), 0, 0}) *
                          Quaternion::FromEuler({0, row.Get<float>("Turn"), 0});
  const auto frame = row.Get<PortraitFrame>("Frame");
  float side = 0;
  for (const std::string& model : SplitList(row.GetText("Model"))) {
    // `side` runs through 0, 1, -1, 2, -2 and so on, which puts further models right and left by
    // turns, each pair farther out. The unit is half the height of the first model's frame.
    const Vector3 step =
        frame == PortraitFrame::Whole ? Vector3{1.15F, -0.42F, 1.2F} : Vector3{0.85F, -0.1F, -1};
    const Vector3 position =
        Scale(step, {side, std::abs(side), std::abs(side)}) * framed.HalfSize.Y;
    const float scale = frame == PortraitFrame::Whole && side != 0 ? 0.5F : 1;
    if (!Place(model, Affine::Place(position, turn, Vector3::One() * scale), row, stage)) return {};
    // Measured while the stage holds only the first model, so companions don't widen the frame.
    if (side == 0) framed = GetFramed(stage, frame);
    side = side > 0 ? -side : 1 - side;
  }
  const float shape = static_cast<float>(width) / static_cast<float>(height);
  // Half the visible height. A half width of 3 in a picture of 80 x 40 needs 3 / 2 = 1.5. A `Zoom`
  // of 2 halves the result.
  const float half =
      std::max(framed.HalfSize.Y, framed.HalfSize.X / shape) / row.Get<float>("Zoom", 1);
  // The negated comparison also catches NaN, which 0 divided by a `Zoom` of 0 gives.
  if (!(half > 0)) {
    row.Report("there is nothing to be seen");
    return {};
  }
  // The tangent of half the viewing angle. The camera stands `half / kSpread` away, so exactly
  // `half` fits above the centre: 0.6 is seen from a distance of 5.
  constexpr float kSpread = 0.12F;
  return Order(std::move(stage),
               {.Width = width,
                .Height = height,
                .View = {framed.Center + Vector3{0, 0, half / kSpread}, framed.Center, kSpread},
                .Reach = half * 1.8F * std::max(shape, 1.0F),
                .CornerSize = half * 0.11F,
                .ToSun = Normalized(Vector3{0.5F, 0.5F, 0.8F}),
                .Sunlight = {0.56F, 0.5F, 0.38F},
                .FromAbove = {0.76F, 0.78F, 0.84F},
                .FromBelow = {0.6F, 0.52F, 0.52F},
                .RimLight = {0.6F, 0.8F, 1},
                .Outline = std::clamp(static_cast<float>(height) / 110, 1.5F, 2.5F),
                .FogColor = {},
                .FogRange = {}});
}

std::optional<PictureOrder> Studio::OrderBackdrop(const ArtRow& row, std::span<const ArtRow> extras,
                                                  int width, int height) {
  const auto map = maps_.find(row.GetText("Map"));
  const auto light = Pellix::SceneGIData::Of(Find<Pellix::SceneObject>(row.GetText("Light")));
  const Pellix::Cubemap* sky = light ? light->GetSky().Get() : nullptr;
  if (map == maps_.end() || !sky) {
    row.Report(sky ? "there is no map " + row.GetText("Map")
                   : "there is no light with a sky " + row.GetText("Light"));
    return {};
  }
  Stage stage;
  // Unlike in a portrait, a missing model is reported but doesn't stop the picture. Scenery takes
  // its "Pose" from the backdrop's row, extras from their own.
  for (const auto& [model, place] : map->second) Place(model, place, row, stage);
  for (const ArtRow& extra : extras) {
    Place(extra.GetText("Model"),
          Stand(extra.Get<Vector3>("Position"), extra.Get<float>("Turn"),
                extra.Get<float>("Scale", 1)),
          extra, stage);
  }
  const float half_angle = row.Get<float>("FieldOfView", 40) / 2 * Pellix::RADIANS_PER_DEGREE;
  // Doubled, so that a medium grey of 0.5 leaves the sky as it is.
  const Vector3 tint = GetLight(light->SkyboxSettings.TintColor) * 2;
  const Pellix::RealtimeLighting& sun = light->RealtimeLighting;
  const Pellix::Fog& fog = light->FogSettings;
  // Applied to the sum of two sides of the sky, so a "Fill" of 1 gives 1.1 times their mean.
  const float fill = 0.55F * row.Get<float>("Fill", 1);
  // The sides of a cubemap: 0 is to the right, 2 above and 3 below.
  const Vector3 around = GetLight(sky->GetAverage(0));
  return Order(
      std::move(stage),
      {.Width = width,
       .Height = height,
       .View = {row.Get<Vector3>("Eye"), row.Get<Vector3>("Target"),
                Pellix::Sin(half_angle) / Pellix::Cos(half_angle)},
       .Reach = 36,
       .CornerSize = 0.35F,
       .ToSun = Quaternion::FromEuler(sun.LightRotation) * Vector3{0, 0, -1},
       .Sunlight = GetLight(sun.LightColor) * sun.LightIntensity,
       .FromAbove = Scale((GetLight(sky->GetAverage(2)) + around) * fill, tint),
       .FromBelow = Scale((GetLight(sky->GetAverage(3)) + around) * fill, tint),
       .RimLight = {},
       .Sky = sky,
       .SkyTint = tint,
       .FogColor = GetLight(fog.Tint),
       .FogRange = fog.Enabled ? Pellix::Vector2{fog.Start, fog.End} * row.Get<float>("Sight", 1)
                               : Pellix::Vector2()});
}

PictureOrder Studio::Order(Stage stage, Shot shot) {
  const auto hash_texture = [&](const Pellix::PixelTexture* texture) {
    if (!texture) return std::string("-");
    return GetHash(texture, [&] {
      return Pellix::Bytes(texture->GetBytes().begin(), texture->GetBytes().end());
    });
  };
  std::string recipe = hash_texture(shot.Sky);
  // All other members of `Shot` are constant, or derived from these.
  AppendValues(recipe, shot.Width, shot.Height, shot.View, shot.ToSun, shot.Sunlight,
               shot.FromAbove, shot.SkyTint, shot.FogColor, shot.FogRange);
  for (const Stage::Prop& prop : stage.GetProps()) {
    recipe += GetHash(prop.Geometry, [&] { return Pellix::ToRecordBytes(*prop.Geometry); });
    for (const Affine& place : prop.Places) AppendValues(recipe, place);
    for (const StageSurface& surface : prop.Surfaces) {
      recipe += hash_texture(surface.Pattern);
      AppendValues(recipe, surface.Tiling, surface.Tint, surface.Reflectivity, surface.IsLit,
                   surface.IsSolid);
    }
  }
  // The function owns the stage and a copy of the shot, so it can run after this method has
  // returned.
  return {recipe, [stage = std::move(stage), shot] { return TakePhoto(stage, shot); }};
}

const std::string& Studio::GetHash(const void* asset,
                                   const std::function<Pellix::Bytes()>& get_bytes) {
  // Addresses can serve as keys because the bundles stay open as long as the studio exists. An
  // empty string marks a new entry, since a hash in hex never is empty. Thus `get_bytes` runs once
  // for a mesh that many props share.
  std::string& hash = hashes_[asset];
  if (hash.empty()) hash = Pellix::Crypto::ToHex(Pellix::Crypto::Sha256(get_bytes()));
  return hash;
}

}  // namespace Vantor
