/*
 * Shows the screen's frames in an SDL window and turns SDL's events into touches, keys and typed
 * text. `open` gathers what it makes in one Parts, so an early return undoes it. `show` uploads a
 * frame only when its number differs from the one shown, and a window event clears that number so
 * that the next call draws again. `show` also sets the renderer's logical size, on which the
 * places in `handleEvents` and `placeInputMethod` rest. The keyboard's `on_typing` hook switches
 * SDL's text input on and off.
 */
#include "platform/scene/desktop_window.h"

#include "platform/scene/keyboard.h"
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"

#include <SDL.h>

namespace quest {

struct DesktopWindow::Parts {
    // The order matters: destroying a renderer frees its textures too, so the picture goes first,
    // and the window outlives the renderer that draws into it. The last call balances the
    // SDL_InitSubSystem in `open`.
    ~Parts() {
        SDL_DestroyTexture(picture);
        SDL_DestroyRenderer(renderer);
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr;
    SDL_Texture* picture = nullptr;
    Size picture_size;
    std::optional<uint64_t> shown; // the number of the frame
};

namespace {

/// As large as the frame, or as the desktop has room for.
Size fittingSize(Size frame) {
    constexpr double BORDERS = 0.95;
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return frame;
    // The 1.0 keeps a small frame from being enlarged. A frame of 2048 x 1536 with room for 1920 x
    // 1040 gets the smaller of 0.89 and 0.64, so about 1317 x 988.
    const double scale = std::min({1.0, room.w * BORDERS / frame.width, room.h * BORDERS / frame.height});
    return {frame.width * scale, frame.height * scale};
}

/// The code by which the game knows a key; 0 for those that it doesn't.
int keyOf(SDL_Keycode code) {
    // SDL's letter codes follow one another, as those from KEY_A do: SDLK_c becomes 124 + 2 = 126.
    if (code >= SDLK_a && code <= SDLK_z) return KEY_A + (code - SDLK_a);
    switch (code) {
    case SDLK_BACKSPACE:
        return KEY_BACKSPACE;
    case SDLK_KP_ENTER:
    case SDLK_RETURN:
        return KEY_ENTER;
    case SDLK_DELETE:
        return KEY_DELETE;
    case SDLK_HOME:
        return KEY_HOME;
    case SDLK_END:
        return KEY_END;
    case SDLK_ESCAPE:
        return KEY_ESCAPE;
    case SDLK_LEFT:
        return KEY_LEFT;
    case SDLK_RIGHT:
        return KEY_RIGHT;
    case SDLK_UP:
        return KEY_UP;
    case SDLK_DOWN:
        return KEY_DOWN;
    default:
        return 0;
    }
}

}

Ref<DesktopWindow> DesktopWindow::open(const std::string& title) {
    // Outside a session Wayland can't be there, and says so like an error when it is tried.
    if (!SDL_getenv("XDG_RUNTIME_DIR") && !SDL_getenv("WAYLAND_DISPLAY"))
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,kmsdrm");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return nullptr;
    // Made only once the video subsystem has started, because its destructor quits that subsystem
    // on each return below.
    auto parts = std::make_unique<Parts>();
    // What SDL takes where there is no display: a window that nobody sees.
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) return nullptr;
    const Size size = fittingSize(theScreen().frameSize());
    parts->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                     static_cast<int>(size.width), static_cast<int>(size.height),
                                     SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    // Without a window the renderer stays null, so the one check below covers both failures.
    if (parts->window) parts->renderer = SDL_CreateRenderer(parts->window, -1, SDL_RENDERER_PRESENTVSYNC);
    if (!parts->renderer) return nullptr;
    SDL_DisableScreenSaver();
    // SDL reads this hint when a texture is created, so it has to be set before the first `show`.
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    return Ref<DesktopWindow>::adopt(new DesktopWindow(std::move(parts)));
}

DesktopWindow::DesktopWindow(std::unique_ptr<Parts> parts) : parts_(std::move(parts)) {
    SDL_StopTextInput();
    // The hook stays with the keyboard when the window is gone, so it holds a Handle and not a
    // bare pointer.
    theKeyboard().on_typing = [window = Handle(this)](std::optional<Rect> area) {
        if (!window) return;
        if (!area) return SDL_StopTextInput();
        window->placeInputMethod(*area);
        SDL_StartTextInput();
    };
}

DesktopWindow::~DesktopWindow() = default;

void DesktopWindow::placeInputMethod(const Rect& area) {
    // World space has y going up and pixels have it going down, so the upper left corner takes the
    // top of the area and the lower right one its y.
    const Point corner = theScreen().toPixel({area.x, area.top()}),
                end = theScreen().toPixel({area.right(), area.y});
    SDL_Rect place = {};
    SDL_RenderLogicalToWindow(parts_->renderer, float(corner.x), float(corner.y), &place.x, &place.y);
    // For a moment w and h hold the lower right corner, not a size. With corners at 100, 50 and
    // 300, 90 the subtraction leaves 200 x 40.
    SDL_RenderLogicalToWindow(parts_->renderer, float(end.x), float(end.y), &place.w, &place.h);
    place.w -= place.x, place.h -= place.y;
    SDL_SetTextInputRect(&place);
}

bool DesktopWindow::handleEvents() {
    // The renderer's logical size makes SDL tell places in pixels of the frame.
    const auto at = [](int x, int y) { return theScreen().toWorld({x + 0.5, y + 0.5}); };
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT:
            return false;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT)
                theTouches().begin(at(event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION:
            // Motion without the left button is mere hovering, for which there is no touch to
            // move.
            if (event.motion.state & SDL_BUTTON_LMASK) theTouches().move(at(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) theTouches().end(at(event.button.x, event.button.y));
            break;
        case SDL_KEYDOWN:
            // While text input is on, a letter can arrive twice: here as a key and as
            // SDL_TEXTINPUT with its text. Keys that `keyOf` doesn't know give 0 and are dropped.
            if (const int key = keyOf(event.key.keysym.sym)) theKeyboard().press(key);
            break;
        case SDL_KEYUP:
            if (const int key = keyOf(event.key.keysym.sym)) theKeyboard().release(key);
            break;
        case SDL_TEXTINPUT:
            theKeyboard().type(event.text.text);
            break;
        case SDL_TEXTEDITING:
            theKeyboard().compose(event.edit.text);
            break;
        case SDL_WINDOWEVENT:
            // The release of the button may go to another window, which would leave the touch
            // open.
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) theTouches().cancel();
            parts_->shown = std::nullopt; // the desktop may have lost it
            break;
        default:
            break;
        }
    }
    return true;
}

void DesktopWindow::show() {
    if (parts_->shown == theScreen().framesDrawn()) return;
    parts_->shown = theScreen().framesDrawn();
    const Bitmap& frame = theScreen().frame();
    const Size size = {double(frame.width()), double(frame.height())};
    // A texture can't change its size, so a frame of another size needs a new one, and the logical
    // size has to follow it.
    if (!frame.isEmpty() && size != parts_->picture_size) {
        SDL_DestroyTexture(parts_->picture);
        parts_->picture = SDL_CreateTexture(parts_->renderer, SDL_PIXELFORMAT_ARGB8888,
                                            SDL_TEXTUREACCESS_STREAMING, frame.width(), frame.height());
        parts_->picture_size = size;
        SDL_RenderSetLogicalSize(parts_->renderer, frame.width(), frame.height());
    }
    // Also blackens or fills the borders that remain where the window has other proportions than
    // the frame.
    SDL_RenderClear(parts_->renderer);
    if (parts_->picture) {
        SDL_UpdateTexture(parts_->picture, nullptr, frame.row(0), frame.width() * 4);
        SDL_RenderCopy(parts_->renderer, parts_->picture, nullptr, nullptr);
    }
    SDL_RenderPresent(parts_->renderer);
}

}
