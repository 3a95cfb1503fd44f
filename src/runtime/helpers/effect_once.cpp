/*
 * Plays one-shot spine effects in turn, with the state kept in the game's EffectsOnce.
 * playEffectOnce starts a request or, while another plays, queues or drops it; the end of the
 * animation clears the busy flag, removes the node and calls goOn, which runs finish and takes up
 * the next request.
 */
#include "runtime/helpers/effect_once.h"

#include "core/timers.h"
#include "runtime/helpers/spines.h"
#include "value/depth.h"

namespace quest {

namespace {

constexpr const char* TIMER = "play_effect_timeout";

EffectsOnce& effects() {
    return Game::current().the<EffectsOnce>();
}

/// What waits keeps only where and how it was asked for; its animation and size are the usual ones.
void enqueue(const EffectRequest& request) {
    effects()._effect_once.push_back({.name = request.name,
                                      .x = request.x,
                                      .y = request.y,
                                      .parent = request.parent,
                                      .finish = request.finish,
                                      .ignore_busy = request.ignore_busy,
                                      .extra = request.extra});
}

void goOn(const std::function<void()>& finish) {
    // finish may call playEffectOnce, which comes straight back here if the parent is gone, so
    // these calls can nest.
    checkStack();
    if (finish) finish();
    auto& waiting = effects()._effect_once;
    if (waiting.empty()) return;
    const EffectRequest next = std::move(waiting.front());
    // Taken out before it plays, since playEffectOnce may append to the same list.
    waiting.erase(waiting.begin());
    playEffectOnce(next);
}

void beBusy(const std::string& name) {
    effects()._effect_once_playing = true;
    effects()._effect_once_last = name;
    // A second way to clear the flag, for an effect whose completion never comes.
    GlobalTimeTicket::getInstance().add([] { effects()._effect_once_playing = false; }, 1, 1, TIMER);
}

}

void playEffectOnce(const EffectRequest& request) {
    if (effects()._effect_once_playing && !request.ignore_busy) {
        // Compared with the last started effect only, not with the queue: while a plays, two
        // requests for b both wait, but another a is dropped and its finish isn't called.
        if (request.name != effects()._effect_once_last || request.queue_again) enqueue(request);
        return;
    }
    beBusy(request.name);
    const auto effect = createSpineByName({.name = request.name});
    if (!request.parent.node) return goOn(request.finish);
    request.parent.node->addChild(effect, request.parent.depth);

    if (request.queue_again) effect->on_exit = [] { effects()._effect_once_playing = false; };
    effect->setPosition({request.x, request.y});
    // Captures a bare pointer, because an owning reference in the node's own callback would keep
    // the node alive.
    effect->on_complete = [effect = effect.get(), action = request.action,
                           finish = request.finish](std::string_view animation) {
        if (animation != action) return;
        // Cleared before goOn, or the next request would be queued again instead of played.
        effects()._effect_once_playing = false;
        effect->removeFromParent();
        effects()._effect_once_last.clear();
        goOn(finish);
    };
    effect->setAnimation(0, request.action, false);
    effect->setScale(request.scale);
}

void publishEffectOnce(Names& names) {
    names.function("playEffectOnce", playEffectOnce);
    EffectsOnce& state = effects();
    names.variable("_effect_once", state._effect_once);
    names.variable("_effect_once_playing", state._effect_once_playing);
    names.variable("_effect_once_last", state._effect_once_last);
}

}
