/*
 * Renders small scenes through the real back end and checks the outcome in one of two ways. The
 * picture tests hand a function that builds the scene to ComparePicture, which returns a text that
 * is empty when the picture matches. The others keep a PictureApplication, run frames by Step or
 * TakePicture, and compare pixels, logged errors, or the back end's counters before and after a
 * frame. The helpers at the top fill the scene with boxes, cameras, lights and textured squares,
 * so objects must be created while an application exists.
 */
#include "platform/rendering/drawing.h"

#include <gtest/gtest.h>

#include <limits>

#include "platform/rendering/back_end.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/image_effect.h"
#include "platform/rendering/light.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/render_settings.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene_object.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

Ref<SceneObject> AddBox(const Vector3& position, const Vector3& size, const Color& color) {
  const Ref<SceneObject> box = SceneObject::CreateCube();
  box->SetPosition(position);
  box->SetLocalScale(size);
  box->Get<MeshRenderer>()->GetMaterial()->SetColor(Shader::GetPropertyId("_Color"), color);
  return box;
}

// The position is set before LookAt, since the direction to the target depends on where the camera
// stands. The new camera keeps its default settings, which callers then change.
Ref<Camera> AddCamera(const Vector3& position, const Vector3& target) {
  const Ref<SceneObject> object = SceneObject::Create("Camera");
  object->SetPosition(position);
  object->LookAt(target);
  return object->Add<Camera>();
}

// Casts hard shadows, so each test that adds it also goes through the pass that draws the shadow
// map.
Ref<Light> AddSun() {
  const Ref<SceneObject> object = SceneObject::Create("Sun");
  object->SetEulerAngles({50, 30, 0});
  const Ref<Light> sun = object->Add<Light>();
  sun->SetIntensity(0.7F);
  sun->SetShadows(LightShadows::Hard);
  return sun;
}

/// A texture of a few large pixels, row by row from the lowest.
Ref<Texture2D> CreateTexture(int width, const std::vector<Color32>& pixels) {
  // The number of pixels must be a multiple of the width: 4 pixels at width 2 make 2 rows, and at
  // width 4 a single row.
  const int height = static_cast<int>(pixels.size()) / width;
  const auto texture =
      CreateAsset<Texture2D>("test", width, height, TextureFormat::Rgba32, /*has_mipmaps=*/false);
  // Without blending between neighbours, each pixel stays an even area with sharp edges.
  texture->SetFilterMode(FilterMode::Point);
  texture->SetPixels(pixels);
  return texture;
}

/// An upright square of size 1.
Ref<Mesh> CreateSquare() {
  const Ref<Mesh> mesh = CreateAsset<Mesh>("square");
  mesh->SetVertices(std::array<Vector3, 4>{
      {{-0.5F, -0.5F, 0}, {-0.5F, 0.5F, 0}, {0.5F, 0.5F, 0}, {0.5F, -0.5F, 0}}});
  mesh->SetTextureCoordinates(std::array<Vector2, 4>{{{0, 0}, {0, 1}, {1, 1}, {1, 0}}});
  // Both triangles run lower left, upper left, upper right and so on, which is clockwise for a
  // viewer at negative z who looks along z. The back end takes clockwise triangles as front faces,
  // so the square faces that viewer.
  mesh->SetTriangles(std::array{0, 1, 2, 0, 2, 3});
  return mesh;
}

// The square has side 1, so the size is also its extent in the world; under the UI camera that is
// its size in pixels. Each call makes its own mesh and material.
Ref<SceneObject> AddPicture(const char* shader, const Ref<Texture>& texture,
                            const Vector3& position, const Vector3& size) {
  const auto material = CreateAsset<Material>(Shader::Find(shader));
  material->SetTexture(Shader::GetPropertyId("_MainTex"), texture);
  const Ref<SceneObject> object = SceneObject::Create("picture");
  object->SetPosition(position);
  object->SetLocalScale(size);
  object->Add<MeshFilter>()->SetSharedMesh(CreateSquare());
  object->Add<MeshRenderer>()->SetSharedMaterial(material);
  return object;
}

const Color32 kRed = {220, 40, 40};
const Color32 kGreen = {40, 200, 60};
const Color32 kBlue = {50, 80, 230};
const Color32 kYellow = {240, 220, 60};
const Color32 kWhite = {255, 255, 255};

TEST(Drawing, LightsABoxThatCastsAShadow) {
  const std::string difference = ComparePicture("lit_box", [] {
    AddBox({0, 0, 0}, {1, 1, 1}, {0.9F, 0.5F, 0.2F, 1})->SetEulerAngles({0, 30, 0});
    // For a cube of side 1 around its origin, a centre at -0.6 and a height of 0.2 put the floor's
    // top at -0.5, right where the box above it ends.
    AddBox({0, -0.6F, 0}, {6, 0.2F, 6}, {0.5F, 0.7F, 0.5F, 1});
    AddSun();
    AddCamera({0, 2, -4}, {0, 0, 0});
  });
  EXPECT_EQ(difference, "");
}

// The limit on the level of detail is part of what a shader is compiled for. GlAssets::GetPasses
// compiles again when the limit differs from the one its copy was made with, so each change must
// already show in the next picture.
TEST(Drawing, OmitsShadowsOnlyAtTheLowestLevelOfDetail) {
  PictureApplication application;
  AddBox({0, 0, 0}, {1, 1, 1}, {1, 0, 0, 1});
  AddBox({0, -0.6F, 0}, {6, 0.2F, 6}, {1, 1, 1, 1});
  AddSun();
  AddCamera({0, 2, -4}, {0, 0, 0});
  const std::vector<Color32> detailed = application.TakePicture().Pixels;
  Shader::SetMaximumLod(100);
  EXPECT_FALSE(application.TakePicture().Pixels == detailed);
  // Back at 200 the picture must equal the first one pixel for pixel, which also shows that the
  // shaders compiled for 100 are no longer in use.
  Shader::SetMaximumLod(200);
  EXPECT_TRUE(application.TakePicture().Pixels == detailed);
}

/// A sky with a colour for each direction: red right, green left, white up, dark grey down, blue
/// ahead with a yellow lower half, and yellow behind.
Ref<Cubemap> CreateSky() {
  const auto sky = CreateAsset<Cubemap>("sky", 2);
  sky->SetFilterMode(FilterMode::Point);
  int side = 0;
  for (const Color32& color : {kRed, kGreen, kWhite, Color32(40, 40, 40), kBlue, kYellow}) {
    // Each side has 2 × 2 pixels, the lower row first. Only the blue side differs between its
    // rows, so a sky that is upside down would change the picture.
    const Color32 lower = color == kBlue ? kYellow : color;
    sky->SetLayer(side++, std::array{lower, lower, color, color});
  }
  return sky;
}

TEST(Drawing, ShowsSkyAndFogAndLightmapsAndReflections) {
  const std::string difference = ComparePicture("surroundings", [] {
    RenderSettings& settings = RenderSettings::Get();
    settings.SkyMaterial = CreateAsset<Material>(Shader::Find("Skybox/Cubemap"), "sky");
    settings.SkyMaterial->SetTexture(Shader::GetPropertyId("_Tex"), CreateSky());
    settings.Ambient = AmbientMode::Skybox;
    settings.UpdateEnvironment();
    // The camera stands at z = -5 and the boxes at z = 0, 5, 10 and 15, so they are 5, 10, 15 and
    // 20 away along z: the first lies before the fog's start and the last at its end.
    settings.SceneFog = {.Enabled = true, .Tint = {0.8F, 0.8F, 0.8F, 1}, .Start = 6, .End = 20};
    for (int i = 0; i < 4; i++) {
      AddBox({-3.0F + static_cast<float>(i), 0, static_cast<float>(i) * 5}, {1, 1, 1},
             {1, 1, 1, 1});
    }
    const Ref<SceneObject> mirror = AddBox({1.5F, 0, 0}, {1, 1, 1}, {1, 1, 1, 1});
    mirror->SetEulerAngles({0, 45, 0});
    mirror->Get<MeshRenderer>()->GetMaterial()->SetFloat(Shader::GetPropertyId("_Reflectivity"), 1);
    // The floor uses the right half of the lightmap, so red and blue.
    settings.Lightmaps = {{CreateTexture(4, {kGreen, kGreen, kRed, kBlue}), nullptr}};
    // The four numbers are a scale and then an offset. Horizontally 0 to 1 becomes 0.5 to 1, which
    // covers the pixels 2 and 3 of the four; vertically the whole single row is used.
    AddBox({0, -0.6F, 0}, {5, 0.1F, 2}, {0.5F, 0.5F, 0.5F, 1})->Get<MeshRenderer>()->Lightmap = {
        0, {0.5F, 1, 0.5F, 0}};
    AddCamera({0, 1, -5}, {0, 0.5F, 0});
  });
  EXPECT_EQ(difference, "");
}

/// Two overlapping squares as a canvas would draw them, without their lower halves.
class ClippedSquares : public Component, public Drawable {
 public:
  Ref<Mesh> Square = CreateSquare();
  Ref<Material> Surfaces[2];

 private:
  // Add and Remove are paired with enabling and disabling, as Drawing is given a reference to this
  // component and must not use it once it is gone.
  void OnEnable() override { Drawing::Add(*this); }
  void OnDisable() override { Drawing::Remove(*this); }
  void AddTo(DrawList& list) override {
    const Vector3 origin = GetObject()->GetPosition();
    // The bounds hold half sizes. The second square reaches furthest, 20 + 30 = 50 to the right
    // and 10 + 30 = 40 up, so 60 each way encloses both.
    if (!list.Shows(GetObject()->GetLayer(), {origin, {60, 60, 0}})) return;
    for (int i = 0; i < 2; i++) {
      const Vector3 offset = Vector3{20, 10, 0} * static_cast<float>(i);
      // The item holds only a pointer to its place, which is read when the list is drawn. The
      // places are therefore members; a local variable would be gone by then.
      places_[i] = Affine::Place(origin + offset, {}, {60, 60, 1});
      list.Add({.Geometry = Square.Get(),
                .Surface = Surfaces[i].Get(),
                .Place = &places_[i],
                .Extra = {-1, 0, 1, 1}});
    }
  }

  Affine places_[2];
};

// A layer is one bit of a camera's culling mask: 5 stands for 1 << 5 = 32 and 10 for 1 << 10 =
// 1024. Objects without a layer of their own are shown by the mask 1.
constexpr int kUiLayer = 5;
constexpr int kModelLayer = 10;

/// Shows everything on `kUiLayer`, one unit for each pixel.
Ref<Camera> AddUiCamera() {
  // Looks along z from a height of 100, so whatever belongs to the UI is placed around y = 100.
  const Ref<Camera> camera = AddCamera({0, 100, 0}, {0, 100, 1});
  // Cameras draw in the order of their depth, so this one comes after those with the default
  // depth, even if it was added first.
  camera->SetDepth(1);
  camera->SetCullingMask(1 << kUiLayer);
  // Keeps the colours that earlier cameras have drawn and only clears the depth, so nothing in the
  // world can hide the UI.
  camera->SetClearMode(ClearMode::DepthOnly);
  camera->SetOrthographic(true);
  // The orthographic size is half the height that the camera shows. On a screen 200 pixels high it
  // is 100, which shows 200 units, one for each pixel.
  camera->SetOrthographicSize(static_cast<float>(Screen::GetHeight()) / 2);
  // The UI lies at z = 0, in the camera's own plane. A near plane as far behind the camera as the
  // far plane is ahead puts it in the middle of the visible range.
  camera->SetNearPlane(-camera->GetFarPlane());
  return camera;
}

TEST(Drawing, OverlaysThePicturesOfSeveralCameras) {
  const std::string difference = ComparePicture("cameras", [] {
    AddSun();
    AddUiCamera();
    const Ref<Camera> world = AddCamera({0, 0, -3}, {0, 0, 0});
    world->SetClearMode(ClearMode::SolidColor);
    // Shows layer 0 alone, which leaves out the model and the UI.
    world->SetCullingMask(1);
    AddBox({0, 0, 0}, {1, 1, 1}, {0.9F, 0.3F, 0.3F, 1})->SetEulerAngles({20, 30, 0});

    // A model on its own layer, shown by a texture with a transparent background.
    const Ref<SceneObject> model = AddBox({50, 0, 0}, {1, 1.5F, 1}, {0.3F, 0.9F, 0.5F, 1});
    model->SetLayer(kModelLayer);
    const Ref<Camera> portrait = AddCamera({49, 1.2F, -2.5F}, {50, 0.2F, 0});
    portrait->SetCullingMask(1 << kModelLayer);
    portrait->SetClearMode(ClearMode::SolidColor);
    // With an alpha of 0, the pixels around the model stay transparent, and the world shows
    // through the frame there.
    portrait->SetBackgroundColor({0, 0, 0, 0});
    portrait->SetTargetTexture(CreateAsset<RenderTexture>(80, 120, 16));
    // Draws at once instead of waiting for the frame. The texture keeps the picture, so the camera
    // can be destroyed a few lines below.
    portrait->Render();
    // At 80 × 120 units the frame is as large as the texture in pixels, so each texture pixel
    // covers one on the screen.
    const Ref<SceneObject> frame = AddPicture("Pellix/Transparent", portrait->GetTargetTexture(),
                                              {-100, 100, 0}, {80, 120, 1});
    frame->SetLayer(kUiLayer);
    portrait->GetObject()->Destroy();

    const Ref<SceneObject> canvas = SceneObject::Create("canvas");
    canvas->SetPosition({100, 100, 0});
    canvas->SetLayer(kUiLayer);
    const Ref<ClippedSquares> squares = canvas->Add<ClippedSquares>();
    for (const int i : {0, 1}) {
      squares->Surfaces[i] = CreateAsset<Material>(Shader::Find("Pellix/Flat"));
      // The second square is partly transparent and added later, so the overlap shows whether the
      // order of the items is kept.
      squares->Surfaces[i]->SetColor(Shader::GetPropertyId("_Color"),
                                     i == 0 ? Color{1, 1, 0, 1} : Color{0, 0.5F, 1, 0.7F});
    }
    const auto glyph =
        CreateAsset<Texture2D>("glyph", 2, 4, TextureFormat::Alpha8, /*has_mipmaps=*/false);
    glyph->SetFilterMode(FilterMode::Point);
    const Color32 clear = {0, 0, 0, 0};
    // Rows run from the lowest, two pixels each. The clear ones, 4 and 7, are the left pixel of
    // the third row and the right pixel of the fourth, both in the upper half, which stays
    // visible.
    glyph->SetPixels(std::array<Color32, 8>{{{}, {}, {}, {}, clear, {}, {}, clear}});
    squares->Surfaces[1]->SetTexture(Shader::GetPropertyId("_MainTex"), glyph);
  });
  EXPECT_EQ(difference, "");
}

/// Draws the source through a material.
class MaterialEffect : public ImageEffect {
 public:
  Ref<Material> Surface;
  // May be empty. It is called after the source has been drawn, and may destroy objects that take
  // part in the current frame.
  std::function<void()> OnDraw;

  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& target) override {
    // Tests may leave the surface null; the back end then draws with its own copying shader.
    Draw(source, target, Surface);
    if (OnDraw) OnDraw();
  }
};

/// Swaps red and blue, by a colour table of 2 × 2 × 2.
Ref<Material> CreateSwap() {
  const auto table = CreateAsset<Texture3D>("table", 2);
  std::vector<Color32> colors;
  for (int i = 0; i < 8; i++) {
    // Red runs fastest through the table, then green, then blue, so bit 0 of the index is the red
    // that goes in. It comes out as blue: entry 1, pure red, holds (0, 0, 255), and entry 4, pure
    // blue, holds (255, 0, 0).
    const auto channel = [i](int bit) { return static_cast<uint8_t>(i >> bit & 1 ? 255 : 0); };
    colors.emplace_back(channel(2), channel(1), channel(0));
  }
  table->SetWrapMode(WrapMode::Clamp);
  table->SetPixels(colors);
  const auto material =
      CreateAsset<Material>(Shader::Find("Pellix/Image Effects/ColorCorrection3DLut"));
  // Maps a channel to the centres of the table's two pixels: 0 becomes 0.25 and 1 becomes 0.5 +
  // 0.25 = 0.75. Full and empty channels thus hit an entry exactly.
  material->SetFloat(Shader::GetPropertyId("_Scale"), 0.5F);
  material->SetFloat(Shader::GetPropertyId("_Offset"), 0.25F);
  material->SetTexture(Shader::GetPropertyId("_LutTex"), table);
  return material;
}

TEST(Drawing, DrawsImageEffectsAndScreenWipes) {
  const std::string difference = ComparePicture("effects", [] {
    AddSun();
    const Ref<Camera> world = AddCamera({0, 0, -3}, {0, 0, 0});
    AddBox({0, 0, 0}, {1, 1, 1}, {0.9F, 0.5F, 0.1F, 1})->SetEulerAngles({20, 30, 0});
    // Only the world's camera has the effect. The UI camera draws later, so the wipes keep their
    // colours.
    world->GetObject()->Add<MaterialEffect>()->Surface = CreateSwap();

    AddUiCamera();
    const Ref<Texture> next = CreateTexture(2, {kRed, kGreen, kBlue, kYellow});
    // The wipes are centred at -80 and 80 and are 140 wide, so they span -150 to -10 and 10 to
    // 150, side by side on a screen 320 wide.
    int x = -80;
    for (const char* shader : {"shaders/Pellix/WipeLinear", "shaders/Pellix/WipeElliptical"}) {
      // The empty shader name and the null texture only fill the arguments, as the material is
      // replaced below before anything is drawn.
      const Ref<SceneObject> wipe = AddPicture("", nullptr, {0, 100, 0}, {140, 160, 1});
      wipe->SetPosition({static_cast<float>(x), 100, 0});
      wipe->SetLayer(kUiLayer);
      const auto material = CreateAsset<Material>(Shader::Load(shader));
      material->SetTexture(Shader::GetPropertyId("_input_tex"), next);
      material->SetFloat(Shader::GetPropertyId("_travel"), 0.5F);
      wipe->Get<MeshRenderer>()->SetSharedMaterial(material);
      x += 160;
    }
  });
  EXPECT_EQ(difference, "");
}

TEST(Drawing, ShowsStandInsForMissingAssets) {
  PictureApplication application;
  AddCamera({0, 0, -4}, {0, 0, 0});
  const auto show = [](float x, const Ref<Material>& material) {
    const Ref<SceneObject> box = SceneObject::CreateCube();
    box->SetPosition({x, 0, 0});
    box->Get<MeshRenderer>()->SetSharedMaterial(material);
    return box;
  };
  // Without a material there is no shader either, so the back end falls back to the one for
  // missing shaders.
  show(-3, nullptr);
  show(-1.5F, CreateAsset<Material>(Shader::Find("no such shader")));
  ShaderSource damaged;
  damaged.Passes = {"void main() { nonsense }"};
  show(0, CreateAsset<Material>(CreateAsset<Shader>("damaged", damaged)));
  const auto textured = CreateAsset<Material>(Shader::Find("Pellix/Unlit"));
  const Ref<Texture> texture = CreateTexture(1, {kRed});
  textured->SetTexture(Shader::GetPropertyId("_MainTex"), texture);
  // The material still holds a reference to the texture, which now reads as null. The default
  // colour of the shader's property is shown in its place.
  Destroy(texture);
  show(1.5F, textured);
  const Ref<Material> destroyed = CreateAsset<Material>(Shader::Find("Pellix/Unlit"));
  show(3, destroyed);
  // Destroyed only after the box has taken it, so the renderer is left with a reference that reads
  // as null.
  Destroy(destroyed);

  // Any comparison with NaN is false, so the bounds of such an object must be tested in a way that
  // counts it as outside.
  const float nothing = std::numeric_limits<float>::quiet_NaN();
  show(nothing, textured)->SetName("nowhere");
  AddCamera({nothing, 0, 0}, {0, 0, 1})->GetObject()->SetName("blind");
  const auto broken = CreateAsset<Mesh>("broken");
  broken->SetVertices(std::array{Vector3{}});
  // The triangle names the vertices 1 and 2, but the mesh has only vertex 0.
  broken->SetTriangles(std::array{0, 1, 2});
  show(0, textured)->Get<MeshFilter>()->SetSharedMesh(broken);
  CreateAsset<RenderTexture>(0, -5, 16);

  EXPECT_EQ(application.Compare("stand_ins"), "");
  // Only the damaged shader counts as an error; the other cases must not add any.
  ASSERT_EQ(application.GetErrors().size(), 1U);
  EXPECT_TRUE(application.GetErrors()[0].starts_with("The shader damaged does not compile: 0:1"))
      << application.GetErrors()[0];
  // The empty result of the failed compilation is kept with the shader, so a further frame neither
  // compiles it again nor repeats the message.
  application.Step();
  EXPECT_EQ(application.GetErrors().size(), 1U) << "one line for each is enough";
}

// The first of two effects on a camera destroys a box and its material, another camera that has
// yet to draw, and its own camera together with the second effect. The rest of the frame must cope
// with references that have become null.
TEST(Drawing, SurvivesImageEffectsThatDestroyObjects) {
  PictureApplication application;
  const Ref<Camera> camera = AddCamera({0, 0, -3}, {0, 0, 0});
  const Ref<Camera> later = AddCamera({0, 0, -3}, {0, 0, 0});
  const Ref<SceneObject> box = AddBox({0, 0, 0}, {1, 1, 1}, {1, 1, 1, 1});
  const auto effect = camera->GetObject()->Add<MaterialEffect>();
  camera->GetObject()->Add<MaterialEffect>();
  effect->OnDraw = [&] {
    Destroy(box->Get<MeshRenderer>()->GetSharedMaterial());
    Destroy(box);
    Destroy(later->GetObject());
    Destroy(camera->GetObject());
  };
  application.Step();
  // The first frame runs the callback; the second must work without any camera.
  application.Step();
  EXPECT_EQ(application.GetErrors(), std::vector<std::string>());
  EXPECT_FALSE(camera);
}

TEST(Drawing, DrawsEqualObjectsInOneCallAndUploadsOnlyChangedMeshes) {
  PictureApplication application;
  AddCamera({0, 0, -20}, {0, 0, 0});
  std::vector<Ref<SceneObject>> boxes;
  for (int i = 0; i < 300; i++) {
    boxes.push_back(SceneObject::CreateCube());
    // Fills 20 columns, x from -10 to 9, and 15 rows, y from -7 to 7, with cubes that share their
    // mesh and material.
    boxes.back()->SetPosition({static_cast<float>(i % 20 - 10), static_cast<float>(i / 20 - 7), 0});
  }
  application.Step();
  const auto get_statistics = [] { return Drawing::GetBackEnd()->GetStatistics(); };
  // Taken after a first frame, which uploads the mesh and the shaders, so that the differences
  // below count only later work.
  const DrawStatistics before = get_statistics();
  // Turning the boxes changes their places but not their mesh, so they still fit in one call and
  // nothing is uploaded.
  for (const Ref<SceneObject>& box : boxes) box->RotateLocal({0, 10, 0});
  application.Step();
  EXPECT_EQ(get_statistics().DrawCalls - before.DrawCalls, 1);
  EXPECT_EQ(get_statistics().Uploads, before.Uploads);

  // Changes the normals of a single mesh, which costs exactly one upload. Moving a box behind the
  // camera and changing a layer, as below, must cost none.
  boxes[0]->Get<MeshFilter>()->GetMesh()->RecomputeNormals();
  boxes[1]->SetPosition({0, 0, -100});
  boxes[2]->SetLayer(1);
  application.Step();
  EXPECT_EQ(get_statistics().Uploads, before.Uploads + 1);
}

TEST(Drawing, StopsWhileTheWindowIsHidden) {
  PictureApplication application;
  AddCamera({0, 0, -3}, {0, 0, 0});
  AddBox({0, 0, 0}, {1, 1, 1}, {1, 1, 1, 1});
  // Runs one frame and returns its draw calls. The counter adds up over all frames, so only the
  // difference tells.
  const auto count_calls = [&] {
    const int64_t before = Drawing::GetBackEnd()->GetStatistics().DrawCalls;
    application.Step();
    return Drawing::GetBackEnd()->GetStatistics().DrawCalls - before;
  };
  EXPECT_GT(count_calls(), 0);
  Application::SetPaused(true);
  EXPECT_EQ(count_calls(), 0);
  Application::SetPaused(false);
  EXPECT_GT(count_calls(), 0);
}

TEST(QualitySettings, ControlShadowsAndTextureSizes) {
  PictureApplication application;
  AddCamera({0, 0, -3}, {0, 0, 0});
  AddSun();
  const Ref<SceneObject> box = AddBox({0, 0, 0}, {1, 1, 1}, {1, 1, 1, 1});
  const auto texture = CreateAsset<Texture2D>("wood", 8, 8);
  box->Get<MeshRenderer>()->GetMaterial()->SetTexture(Shader::GetPropertyId("_MainTex"), texture);
  // Runs one frame and returns its draw calls and uploads, in this order.
  const auto draw = [&] {
    const DrawStatistics before = Drawing::GetBackEnd()->GetStatistics();
    application.Step();
    const DrawStatistics after = Drawing::GetBackEnd()->GetStatistics();
    return std::pair(after.DrawCalls - before.DrawCalls, after.Uploads - before.Uploads);
  };
  // The first frame uploads everything; only the second shows what a steady frame costs.
  draw();
  EXPECT_EQ(draw(), std::pair(int64_t{2}, int64_t{0})) << "the box and its shadow";
  // A level can limit the size of textures. GetTexture in GlAssets notices that its copy was
  // uploaded with another number of halvings and uploads it again.
  QualitySettings::SetLevel(0);
  const auto [calls, uploads] = draw();
  EXPECT_EQ(calls, 1) << "no shadow";
  EXPECT_GT(uploads, 0) << "smaller textures";
  // A level that doesn't exist is ignored, and the current one stays.
  QualitySettings::SetLevel(17);
  EXPECT_EQ(QualitySettings::GetLevel(), 0);
}

TEST(Drawing, ShowsTheLastClearColourWhereNoCameraDraws) {
  PictureApplication application;
  // No camera exists yet, so this colour alone fills the picture.
  Screen::Clear(/*depth=*/true, /*color=*/true, {1, 0, 0, 1});
  EXPECT_EQ(application.TakePicture().Pixels[0], Color32(255, 0, 0));
  const Ref<Camera> camera = AddCamera({0, 0, 0}, {0, 0, 1});
  camera->SetClearMode(ClearMode::SolidColor);
  camera->SetBackgroundColor({0, 1, 0, 1});
  // Draws one frame in green, which becomes the last clear colour before the camera is disabled.
  application.Step();
  camera->SetEnabled(false);
  EXPECT_EQ(application.TakePicture().Pixels[0], Color32(0, 255, 0));
  // The request takes effect when the next frame starts, and a height of 0 is raised to 1.
  Screen::RequestResolution(64, 0);
  EXPECT_EQ(Screen::GetWidth(), 320) << "from the next frame on";
  const Picture picture = application.TakePicture();
  EXPECT_EQ(picture.Width, 64);
  EXPECT_EQ(picture.Height, 1);
}

}  // namespace
}  // namespace Pellix
