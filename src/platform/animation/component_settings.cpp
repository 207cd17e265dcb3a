/*
 * Registers the animator, the particle system and the trail renderer as component types, under the
 * names that blueprints use. Each type comes with a list that ties a setting's name to a setter or
 * directly to a field. The names are plain strings, independent of the C++ members: renaming a
 * member leaves blueprints intact, while changing a string breaks those that use it.
 */
#include "platform/animation/component_settings.h"

#include "platform/animation/animator.h"
#include "platform/animation/particle_system.h"
#include "platform/animation/trail_renderer.h"
#include "platform/blueprints/component_types.h"

namespace Pellix::inline Platform {

void RegisterAnimationComponents() {
  // The controller goes through its setter, which restarts the animator and makes it look up its
  // objects again. Storing the reference alone would leave it with the layers and joints of the
  // old one.
  ComponentType::Register<Animator>("Animator",
                                    {SettingOf<&Animator::SetController>("Controller"),
                                     SettingOf<&Animator::SetUpdateMode>("UpdateMode")});
  using Particles = ParticleSystem;
  // Materials and sorting order are set through the `Renderer` base, the rest through public
  // fields of the particle system. A new field can't be set under its name until it is listed
  // here. "Local" stands for `IsLocal`, so a search for the field's name doesn't find its use in
  // blueprints.
  ComponentType::Register<Particles>(
      "ParticleSystem", {SettingOf<&Renderer::SetSharedMaterials>("Materials"),
                         SettingOf<&Renderer::SetSortingOrder>("SortingOrder"),
                         SettingOf<&Particles::Duration>("Duration"),
                         SettingOf<&Particles::Loops>("Loops"),
                         SettingOf<&Particles::Delay>("Delay"),
                         SettingOf<&Particles::ParticlesPerSecond>("ParticlesPerSecond"),
                         SettingOf<&Particles::Burst>("Burst"),
                         SettingOf<&Particles::MostParticles>("MostParticles"),
                         SettingOf<&Particles::Lifetime>("Lifetime"),
                         SettingOf<&Particles::Speed>("Speed"),
                         SettingOf<&Particles::Size>("Size"),
                         SettingOf<&Particles::EndSize>("EndSize"),
                         SettingOf<&Particles::Spin>("Spin"),
                         SettingOf<&Particles::StartColor>("StartColor"),
                         SettingOf<&Particles::EndColor>("EndColor"),
                         SettingOf<&Particles::Acceleration>("Acceleration"),
                         SettingOf<&Particles::Drag>("Drag"),
                         SettingOf<&Particles::Shape>("Shape"),
                         SettingOf<&Particles::Radius>("Radius"),
                         SettingOf<&Particles::Angle>("Angle"),
                         SettingOf<&Particles::IsLocal>("Local")});
  // The time has a setter, while widths and colors are written straight to their fields.
  ComponentType::Register<TrailRenderer>("TrailRenderer",
                                         {SettingOf<&Renderer::SetSharedMaterials>("Materials"),
                                          SettingOf<&TrailRenderer::SetTime>("Time"),
                                          SettingOf<&TrailRenderer::StartWidth>("StartWidth"),
                                          SettingOf<&TrailRenderer::EndWidth>("EndWidth"),
                                          SettingOf<&TrailRenderer::StartColor>("StartColor"),
                                          SettingOf<&TrailRenderer::EndColor>("EndColor")});
}

}  // namespace Pellix::inline Platform
