#include "platform/window/window.h"

#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <vector>

#include "platform/input/input.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/application.h"
#include "platform/ui/input_field.h"
#include "platform/window/sdl.h"

namespace Pellix::inline Platform {

namespace {

/// The least width and height of the window, so that texts stay readable.
constexpr int kLeastSide = 240;

SDL_Window* open_window = nullptr;

/// Converts to screen pixels. `x` and `y`: fractions of the window from its upper left corner.
Vector2 ToScreen(float x, float y) {
  return {x * static_cast<float>(Screen::GetWidth()),
          (1 - y) * static_cast<float>(Screen::GetHeight())};
}

Vector2 ToScreen(int x, int y) {
  int width = 1;
  int height = 1;
  Sdl::Get().GetWindowSize(open_window, &width, &height);
  return ToScreen(static_cast<float>(x) / static_cast<float>(width),
                  static_cast<float>(y) / static_cast<float>(height));
}

/// Numbers fingers from 1, as the game expects, since SDL's ids can be any numbers.
class FingerNumbers {
 public:
  int Take(SDL_FingerID id) {
    const auto is_its_own = [&](const Number& number) { return number.IsTaken && number.Id == id; };
    auto found = std::ranges::find_if(numbers_, is_its_own);
    if (found == numbers_.end()) found = std::ranges::find(numbers_, false, &Number::IsTaken);
    if (found == numbers_.end()) found = numbers_.insert(found, Number());
    *found = {id, true};
    return static_cast<int>(found - numbers_.begin()) + 1;
  }
  void Release(int number) { numbers_[static_cast<size_t>(number) - 1].IsTaken = false; }

 private:
  struct Number {
    SDL_FingerID Id = 0;
    bool IsTaken = false;
  };
  std::vector<Number> numbers_;
};

void HandleTouch(const SDL_TouchFingerEvent& event) {
  static FingerNumbers numbers;
  const int finger = numbers.Take(event.fingerId);
  const Vector2 position = ToScreen(event.x, event.y);
  if (event.type == SDL_FINGERDOWN) return InputEvents::PressFinger(finger, position);
  if (event.type == SDL_FINGERMOTION) return InputEvents::MoveFinger(finger, position);
  InputEvents::LiftFinger(finger, position);
  numbers.Release(finger);
}

void HandleMouseButton(const SDL_MouseButtonEvent& event) {
  const int button = event.button == SDL_BUTTON_LEFT    ? 0
                     : event.button == SDL_BUTTON_RIGHT ? 1
                                                        : event.button;
  InputEvents::MoveMouse(ToScreen(event.x, event.y));
  InputEvents::SetMouseButton(button, event.state == SDL_PRESSED);
}

// `KeyCode` has SDL's values.
static_assert(KeyCode::HOME == SDLK_HOME && KeyCode::END == SDLK_END &&
              KeyCode::LEFT == SDLK_LEFT && KeyCode::RIGHT == SDLK_RIGHT);

void ToggleFullScreen() {
  const Sdl& sdl = Sdl::Get();
  const bool is_full = (sdl.GetWindowFlags(open_window) & SDL_WINDOW_FULLSCREEN_DESKTOP) != 0;
  sdl.SetWindowFullscreen(open_window, is_full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

int GetKeyNumber(const SDL_Keysym& key) {
  if (key.sym == SDLK_KP_ENTER) return KeyCode::RETURN;
  const bool is_letter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
  return KeyCode::FromLayout(
      key.sym, is_letter ? static_cast<char>('a' + (key.scancode - SDL_SCANCODE_A)) : '\0');
}

void HandleKey(const SDL_KeyboardEvent& event) {
  const SDL_Keysym& key = event.keysym;
  if (key.sym == SDLK_F11) {
    if (event.state == SDL_PRESSED && event.repeat == 0) ToggleFullScreen();
    return;
  }
  InputEvents::SetKey(
      GetKeyNumber(key), event.state == SDL_PRESSED,
      {.Shift = (key.mod & KMOD_SHIFT) != 0, .Control = (key.mod & KMOD_CTRL) != 0});
}

void FitScreen() {
  int width = 0;
  int height = 0;
  Sdl::Get().GL_GetDrawableSize(open_window, &width, &height);
  if (width > 0 && height > 0) Screen::Resize(width, height);
}

void HandleWindow(uint8_t event) {
  switch (event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      return Application::SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
      return Application::SetPaused(false);
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      return FitScreen();
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return Application::SetFocused(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      InputEvents::ReleaseAll();
      return Application::SetFocused(false);
    default:
      return;
  }
}

void Handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
      return Application::Quit();
    case SDL_WINDOWEVENT:
      return HandleWindow(event.window.event);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return HandleKey(event.key);
    case SDL_TEXTINPUT:
      return InputEvents::TypeText(event.text.text);
    case SDL_MOUSEMOTION:
      return InputEvents::MoveMouse(ToScreen(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return HandleMouseButton(event.button);
    case SDL_MOUSEWHEEL:
      return InputEvents::TurnWheel(event.wheel.preciseY);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return HandleTouch(event.tfinger);
    default:
      return;
  }
}

/// Input methods, such as those for Chinese, would intercept the keys that control a fight.
void UseInputMethodOnlyToWrite() {
  const Sdl& sdl = Sdl::Get();
  const bool is_writing = InputField::IsAnyFocused();
  if ((sdl.IsTextInputActive() == SDL_TRUE) == is_writing) return;
  is_writing ? sdl.StartTextInput() : sdl.StopTextInput();
}

/// Shrinks a size in proportion until the display has room for it and the window's frame.
void FitIntoDisplay(int& width, int& height, int frame_width = 0, int frame_height = 0) {
  SDL_Rect room;
  if (Sdl::Get().GetDisplayUsableBounds(0, &room) != 0) return;
  const double scale =
      std::min({1.0, 1.0 * (room.w - frame_width) / width, 1.0 * (room.h - frame_height) / height});
  width = std::max(1, static_cast<int>(width * scale));
  height = std::max(1, static_cast<int>(height * scale));
}

/// `version`: the minor one, of OpenGL 3 or ES 3. Null if the display doesn't support it.
SDL_Window* CreateWithContext(const std::string& title, int width, int height, int profile,
                              int version, void*& context) {
  const Sdl& sdl = Sdl::Get();
  sdl.GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, profile);
  sdl.GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  sdl.GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, version);
  constexpr int kAnywhere = SDL_WINDOWPOS_CENTERED;
  SDL_Window* window =
      sdl.CreateWindow(title.c_str(), kAnywhere, kAnywhere, width, height,
                       SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE);
  context = window ? sdl.GL_CreateContext(window) : nullptr;
  if (window && !context) sdl.DestroyWindow(window);
  return context ? window : nullptr;
}

}  // namespace

Window::Window(const std::string& title, int width, int height) {
  const Sdl& sdl = Sdl::Get();
  // SDL must not simulate a mouse by touches or the reverse, nor handle the application's signals.
  for (const char* hint : {SDL_HINT_TOUCH_MOUSE_EVENTS, SDL_HINT_MOUSE_TOUCH_EVENTS}) {
    sdl.SetHint(hint, "0");
  }
  sdl.SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  // The click that brings the window to the front also presses what is under it.
  sdl.SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  // Only visible displays: SDL would fall back to one in memory.
  sdl.SetHint(SDL_HINT_VIDEODRIVER, std::getenv("WAYLAND_DISPLAY") ? "wayland,x11" : "x11");
  if (sdl.Init(SDL_INIT_VIDEO) != 0) throw DisplayError("There is no display");
  FitIntoDisplay(width, height);
  window_ = CreateWithContext(title, width, height, SDL_GL_CONTEXT_PROFILE_CORE, 3, context_);
  if (!window_) {
    window_ = CreateWithContext(title, width, height, SDL_GL_CONTEXT_PROFILE_ES, 0, context_);
  }
  if (!window_) {
    const std::string reason = sdl.GetError();
    sdl.Quit();
    throw DisplayError("The display has neither OpenGL 3.3 nor ES 3: " + reason);
  }
  // The size of the frame is only known once the window is open.
  sdl.PumpEvents();
  int top = 0;
  int left = 0;
  int bottom = 0;
  int right = 0;
  sdl.GetWindowBordersSize(window_, &top, &left, &bottom, &right);
  FitIntoDisplay(width, height, left + right, top + bottom);
  sdl.SetWindowSize(window_, width, height);
  // The frame loop sets the pace; waiting for a display that is switched off would stop the game.
  sdl.GL_SetSwapInterval(0);
  sdl.SetWindowMinimumSize(window_, kLeastSide, kLeastSide);
  open_window = window_;
}

Window::~Window() {
  const Sdl& sdl = Sdl::Get();
  open_window = nullptr;
  sdl.GL_DeleteContext(context_);
  sdl.DestroyWindow(window_);
  sdl.Quit();
}

int Window::GetWindowWidth() const {
  int width = 0;
  Sdl::Get().GL_GetDrawableSize(window_, &width, nullptr);
  return width;
}
int Window::GetWindowHeight() const {
  int height = 0;
  Sdl::Get().GL_GetDrawableSize(window_, nullptr, &height);
  return height;
}
void Window::SwapBuffers() { Sdl::Get().GL_SwapWindow(window_); }

void Window::ReadEvents() {
  if (!open_window) return;
  UseInputMethodOnlyToWrite();
  SDL_Event event;
  while (Sdl::Get().PollEvent(&event)) Handle(event);
}

bool Window::IsOpen() { return open_window != nullptr; }

void Window::Hide() {
  if (open_window) Sdl::Get().HideWindow(open_window);
}

int Window::GetRefreshRate() {
  SDL_DisplayMode mode{};
  if (open_window) Sdl::Get().GetCurrentDisplayMode(0, &mode);
  return mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

float Window::GetDpi() {
  float dpi = 0;
  if (open_window) Sdl::Get().GetDisplayDPI(0, &dpi, nullptr, nullptr);
  return dpi;
}

std::string Window::GetClipboardText() {
  if (!open_window) return "";
  const std::unique_ptr<char, void (*)(void*)> text(Sdl::Get().GetClipboardText(), Sdl::Get().free);
  return text ? text.get() : "";
}

void Window::SetClipboardText(const std::string& text) {
  if (open_window) Sdl::Get().SetClipboardText(text.c_str());
}

bool Window::OpenInBrowser(const std::string& address) {
  // Otherwise a browser that starts now would inherit all open files, and keep the locks on them.
  close_range(STDERR_FILENO + 1, ~0U, CLOSE_RANGE_CLOEXEC);
  // A game that has joined a host runs with a memory limit, which the browser must not inherit.
  rlimit own = {};
  getrlimit(RLIMIT_DATA, &own);
  const rlimit all = {own.rlim_max, own.rlim_max};
  setrlimit(RLIMIT_DATA, &all);
  const bool is_open = open_window && Sdl::Get().OpenURL(address.c_str()) == 0;
  setrlimit(RLIMIT_DATA, &own);
  return is_open;
}

}  // namespace Pellix::inline Platform
