#pragma once

#include "core/names.h"
#include "platform/scene/node.h"

namespace quest {

/// A stretch of a text in markup, or an element without content.
struct LabelElement {
    /// In lower case: "div" for a run of text, "img" for an image.
    std::string labelname;
    /// As written; nothing for an element that closes itself.
    std::optional<std::string_view> content;
    /// What the opening tag says: names in lower case to texts, numbers and booleans.
    Ref<Table> attributes;

    // Filled in by the element's handler. A run brings what lines are made of ...
    std::vector<std::string_view> charlist;
    std::function<double(std::string_view text)> measure;
    std::function<Ref<Node>(std::string_view text)> create_node;
    /// ... anything else its nodes. In the end a run has one for each line that it stands on.
    std::vector<Ref<Node>> nodes;

    const Value& attribute(std::string_view name) const { return attributes->get(name); }
};

/// The markup of the texts that players see:
///
///     text         = { content | tag }
///     tag          = opening | closing | self-closing
///     opening      = "<" name { attribute } ">"
///     closing      = "</" name ">"
///     self-closing = "<" name { attribute } "/>"
///     attribute    = name "=" value                 the value ends at the next blank
///
/// as in `每日登錄<div fontcolor=#249003>1</div>次`. Every "<" with a matching ">" begins a tag; others are
/// content. Content belongs to the innermost element around it, or to a plain `div`, and inherits nothing
/// from those further out.
namespace labelparser {

/// Takes any text. The elements point into it.
std::vector<LabelElement> parse(std::string_view text);
/// The tags that open what is never closed, or close what was never opened. `parse` makes the best of them.
std::vector<std::string_view> loneTags(std::string_view text);

/// What the value of an attribute stands for: the text between its quotes, true or false, a number, or
/// itself.
Value parseValue(std::string_view text);

}

/// By name an element is one table, its attributes beside its own fields.
template<>
struct Convert<LabelElement> {
    static Value toValue(const LabelElement& element);
};

void publishLabelparser(Names& names);

}
