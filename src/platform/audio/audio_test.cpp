#include <gtest/gtest.h>

#include <algorithm>

#include "platform/audio/audio_device.h"
#include "platform/audio/audio_event.h"
#include "platform/audio/audio_events.h"
#include "platform/audio/audio_source.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/files.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

constexpr AudioAction kPlay = AudioAction::Play;

/// A sound bank with a looping song, and a shot that lasts a second.
class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    clip_.SamplesPerSecond = 100;
    clip_.Samples.resize(100);
    bank_ = SceneObject::Create("bank");
    const Ref<AudioEvent> song = AddEvent("mus/song");
    song->Loops = true;
    song->IsSingle = true;
    AddEvent("sfx/shot");
    AddEvent("sfx/hush")->Stops = {"sfx/shot"};
  }
  Ref<AudioEvent> AddEvent(const char* name) {
    const Ref<AudioEvent> event = bank_->Add<AudioEvent>();
    event->Event = name;
    event->SetClips({&clip_});
    return event;
  }
  static size_t Count() { return Voices::GetAll().size(); }

  TestApplication application_;
  AudioClip clip_{"clip"};
  Ref<SceneObject> bank_;
};

TEST_F(AudioTest, RepeatedEventsOverlapUnlessTheyAreMusic) {
  AudioEvents::Post("mus/song", kPlay);
  AudioEvents::Post("sfx/shot", kPlay);
  application_.Step(5);
  ASSERT_EQ(Count(), 2U) << "however long the frame was in which they began";
  EXPECT_EQ(Voices::GetAll()[1].Time, 0);
  application_.Step(0.6);
  AudioEvents::Post("mus/song", kPlay);
  AudioEvents::Post("sfx/shot", kPlay);
  AudioEvents::Post("sfx/unknown", kPlay);
  ASSERT_EQ(Count(), 3U);
  application_.Step(0.6);
  ASSERT_EQ(Count(), 2U) << "the first shot is over";
  EXPECT_NEAR(Voices::GetAll()[0].Time, 0.2F, 0.001F);

  AudioEvents::Post("mus/song", AudioAction::Pause);
  application_.Step(0.1);
  EXPECT_NEAR(Voices::GetAll()[0].Time, 0.2F, 0.001F);
  AudioEvents::Post("mus/song", AudioAction::Stop);
  EXPECT_EQ(Count(), 1U);
  AudioEvents::Post("sfx/hush", kPlay);
  EXPECT_EQ(Count(), 1U) << "it stops the shot, and sounds itself";
  Destroy(bank_);
  EXPECT_EQ(Count(), 0U);
}

TEST_F(AudioTest, MusicCyclesThroughItsStartPositions) {
  AddEvent("mus/waltz")->Beginnings = {0, 0.4F};
  for (const float beginning : {0.0F, 0.4F, 0.0F}) {
    AudioEvents::Post("mus/waltz", kPlay);
    EXPECT_EQ(Voices::GetAll().back().Time, beginning);
    AudioEvents::Post("mus/waltz", AudioAction::Stop);
  }
}

TEST_F(AudioTest, OnlySoundsPlayedOnAnObjectVaryInPitch) {
  const Ref<SceneObject> gun = SceneObject::Create("gun");
  for (int i = 0; i < 5; i++) AudioEvents::Post("sfx/shot", kPlay, gun);
  AudioEvents::Post("sfx/shot", kPlay);
  const std::span<const Voice> voices = Voices::GetAll();
  const auto [lowest, highest] = std::ranges::minmax(voices, {}, &Voice::Pitch);
  EXPECT_LT(lowest.Pitch, highest.Pitch);
  EXPECT_NEAR(lowest.Pitch, 1, 0.07F);
  EXPECT_EQ(voices.back().Pitch, 1) << "buttons do";
}

TEST_F(AudioTest, VolumeAndPitchSetBeforeABankLoadsApplyToItsSounds) {
  Destroy(bank_);
  AudioEvents::Post("mus/vol", AudioAction::SetVolume, 0.5F);
  AudioEvents::Post("sfx/vol", AudioAction::SetVolumeProperty, 7);
  AudioEvents::Post("sfx/vol", AudioAction::SetPitch, 0.25F);
  bank_ = SceneObject::Create("bank");
  AddEvent("mus/song");
  AddEvent("sfx/shot");
  AudioEvents::Post("mus/song", kPlay);
  AudioEvents::Post("sfx/shot", kPlay);
  ASSERT_EQ(Count(), 2U);
  EXPECT_EQ(Voices::GetAll()[0].Volume, 0.5F);
  EXPECT_EQ(Voices::GetAll()[0].Pitch, 1);
  EXPECT_EQ(Voices::GetAll()[1].Volume, 1);
  EXPECT_EQ(Voices::GetAll()[1].Pitch, 0.25F);
  AudioEvents::Post("sfx/vol", AudioAction::Pause);
  AudioEvents::Post("sfx/shot", kPlay);
  EXPECT_FALSE(Voices::GetAll()[0].IsPaused);
  EXPECT_TRUE(Voices::GetAll()[1].IsPaused);
  EXPECT_FALSE(Voices::GetAll()[2].IsPaused) << "what begins in a pause belongs to it";
  AudioEvents::Post("sfx/vol", kPlay);
  EXPECT_FALSE(Voices::GetAll()[1].IsPaused);
  AudioEvents::Post("sfx/vol", AudioAction::StopAll);
  EXPECT_EQ(Count(), 1U);
}

TEST_F(AudioTest, SoundsMoveWithTheirObjectAndStopWhenItIsDeactivatedOrDestroyed) {
  const Ref<SceneObject> body = SceneObject::Create("body");
  AudioEvents::Post("sfx/shot", kPlay, body);
  body->SetPosition({3, 0, 0});
  application_.Step(0.1);
  ASSERT_EQ(Count(), 1U);
  EXPECT_EQ(*Voices::GetAll()[0].Place, (Vector3{3, 0, 0}));
  body->SetActive(false);
  body->SetActive(true);
  EXPECT_EQ(Count(), 0U) << "it is another body now";
  AudioEvents::Post("sfx/shot", kPlay, body);
  Destroy(body);
  EXPECT_EQ(Count(), 0U);
}

TEST_F(AudioTest, SourcesPlayUntilTheirClipEndsOrTheirObjectIsDeactivated) {
  const auto source = SceneObject::Create("jingle")->Add<AudioSource>();
  source->Play();
  EXPECT_FALSE(source->IsPlaying()) << "there is nothing to play";
  AudioClip silent("without samples");
  source->SetClip(&silent);
  source->Play();
  EXPECT_FALSE(source->IsPlaying());
  source->SetClip(&clip_);
  source->SetVolume(0.3F);
  source->Play();
  source->PlayOneShot(&clip_);
  application_.Step();
  application_.Step(0.9);
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_EQ(Voices::GetAll()[0].Volume, 0.3F);
  application_.Step(0.2);
  EXPECT_FALSE(source->IsPlaying());
  source->Play();
  source->GetObject()->SetActive(false);
  EXPECT_FALSE(source->IsPlaying());
}

TEST(AudioDevice, PlaysTheLoudestOf40VoicesOnceADeviceIsPluggedIn) {
  // OpenAL writes into a file what would be heard. Without the file's folder there is no device.
  TestApplication application;
  const TemporaryFolder folder;
  const std::string settings = folder.GetPath() + "/settings";
  const std::string socket = folder.GetPath() + "/socket";
  const std::string recording = socket + "/recording";
  Files::WriteAll(settings, ToBytes("drivers = wave\n[wave]\nfile = " + recording + "\n"));
  setenv("ALSOFT_CONF", settings.c_str(), /*replace=*/1);
  AudioClip hum("hum");
  for (int i = 0; i < 2205; i++) hum.Samples.push_back(i % 50 < 25 ? 9000 : -9000);
  std::vector<Voice> voices;
  for (uint32_t id = 1; id <= 40; id++) {
    voices.push_back({.Clip = Ref(&hum),
                      .Loops = true,
                      .Volume = id == 40 ? 1.0F : 0.0F,
                      .Place = Vector3{0, 0, 2},
                      .Id = id});
  }
  const std::unique_ptr<AudioDevice> device = AudioDevice::Open();
  const auto play_until = [&](auto&& condition) {
    const auto play = [&] {
      device->Play(voices, {});
      return condition();
    };
    return application.StepUntil(play, /*seconds_a_frame=*/0.1);
  };
  EXPECT_TRUE(play_until([&] { return !application.GetWarnings().empty(); }));
  Files::CreateFolder(socket);
  EXPECT_TRUE(play_until([&] {
    const Bytes bytes = Files::Exists(recording) ? Files::ReadAll(recording) : Bytes();
    return std::ranges::count_if(bytes, [](uint8_t byte) { return byte > 16; }) > 2000;
  }));
  device->Play({}, {});
}

}  // namespace
}  // namespace Pellix
