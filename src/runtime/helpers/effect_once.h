#pragma once

#include "platform/scene/node.h"
#include "services/constants.h"

#include <deque>

namespace quest {

/// Where an effect goes: a node, or {node, depth}.
struct EffectPlace {
    Handle<Node> node;
    int depth = 99;

    EffectPlace(Node* node = nullptr) : node(node) {}
    EffectPlace(Node* node, int depth) : node(node), depth(depth) {}
};

template<>
struct Convert<EffectPlace> {
    static Value toValue(const EffectPlace& place) { return Table::list({place.node, place.depth}); }
    static EffectPlace fromValue(const Value& value) {
        if (!value.table()) return quest::fromValue<Node*>(value);
        return {quest::fromValue<Node*>(value[1]), quest::fromValue<int>(value[2])};
    }
};

struct EffectRequest {
    std::string name;
    double x = 0, y = 0;
    EffectPlace parent;
    std::function<void()> finish;
    /// Plays at once, whatever else plays.
    bool ignore_busy = false;
    Value extra;
    Value unused;
    std::string action{PlayerAction::action};
    double scale = 1;
    /// Waits for its turn also behind an effect of the same name.
    bool queue_again = false;
    template<class Visit>
    void members(Visit&& visit) {
        visit("name", name), visit("x", x), visit("y", y), visit("parent", parent), visit("finish", finish);
        visit("ignore_busy", ignore_busy), visit("extra", extra), visit("unused", unused);
        visit("action", action), visit("scale", scale), visit("queue_again", queue_again);
    }
};

/// Plays effects one after the other, so that they don't pile up. One that already plays isn't queued again.
void playEffectOnce(const EffectRequest& request);

/// What waits and what plays.
struct EffectsOnce : Object {
    std::vector<EffectRequest> _effect_once;
    bool _effect_once_playing = false;
    std::string _effect_once_last;
};

void publishEffectOnce(Names& names);

}
