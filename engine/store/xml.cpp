#include "engine/store/xml.h"

#include "engine/core/text.h"

#include <pugixml.hpp>

#include <charconv>
#include <cmath>
#include <cstring>
#include <utility>
#include <vector>

namespace {
using Kind = Type::Kind;

template<class T> void AppendNumber(std::string& out, T value) {
    if (std::isnan(value)) {
        out += "NaN";
        return;
    }
    if (std::isinf(value)) {
        out += value < 0 ? "-INF" : "INF";
        return;
    }
    char buffer[512];
    const T size = std::abs(value);
    const bool plain = size == 0 || (size >= T(1e-4) && size < T(1e7));
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value, plain ? std::chars_format::fixed : std::chars_format::scientific).ptr;
    for (char* c = buffer; c != end; ++c)
        if (*c == 'e') *c = 'E';
    out.append(buffer, end);
}

void AppendEscaped(std::string& out, std::string_view text) {
    for (const char c : text) {
        if (c == '&') out += "&amp;";
        else if (c == '<') out += "&lt;";
        else if (c == '>') out += "&gt;";
        else if (c == '\r') out += "&#xD;";
        else if (uint8_t(c) >= 0x20 || c == '\t' || c == '\n') out += c; // XML can't contain other control characters
    }
}

class Writer : public FieldVisitor {
public:
    std::string out;
    int depth = 0;

    void Field(const char* name, void* value, const Type& type) override { Element(name, value, type); }

    void Element(std::string_view name, void* value, const Type& type, std::string_view attributes = {}) {
        if (type.kind == Kind::Optional || type.kind == Kind::Pointer) {
            if (void* inner = type.inner(value)) Element(name, inner, *type.item, attributes);
            return;
        }
        if (type.kind == Kind::Reference) return;
        out.append(size_t(depth) * 2, ' ');
        out += '<';
        out += name;
        out += attributes;
        const size_t before = out.size();
        out += '>';
        const size_t start = out.size();
        bool nested = false;
        if (type.kind == Kind::Object || type.kind == Kind::List) {
            out += '\n';
            const size_t inside = out.size();
            ++depth;
            if (type.kind == Kind::Object) type.visit(value, *this);
            else
                for (size_t i = 0, count = type.count(value); i < count; ++i) Element(type.item->name, type.at(value, i), *type.item);
            --depth;
            nested = out.size() > inside;
            if (!nested) out.resize(start);
        } else {
            Value(value, type);
        }
        if (out.size() == start) {
            out.resize(before);
            out += " />\n";
            return;
        }
        if (nested) out.append(size_t(depth) * 2, ' ');
        out += "</";
        out += name;
        out += ">\n";
    }

private:
    void Value(const void* value, const Type& type) {
        switch (type.kind) {
        case Kind::Bool: out += *static_cast<const bool*>(value) ? "true" : "false"; break;
        case Kind::Int: out += std::to_string(*static_cast<const int*>(value)); break;
        case Kind::Long: out += std::to_string(*static_cast<const int64_t*>(value)); break;
        case Kind::Float: AppendNumber(out, *static_cast<const float*>(value)); break;
        case Kind::Double: AppendNumber(out, *static_cast<const double*>(value)); break;
        case Kind::Text: AppendEscaped(out, *static_cast<const std::string*>(value)); break;
        case Kind::Date: out += static_cast<const DateTime*>(value)->ToIso(); break;
        case Kind::Span: out += std::to_string(static_cast<const TimeSpan*>(value)->ticks); break;
        case Kind::Enum: {
            const int number = *static_cast<const int*>(value);
            const auto* member = type.names->Find(number);
            const auto* unknown = type.names->UnknownName(number);
            out += member ? member->name : unknown ? *unknown : std::to_string(number);
            break;
        }
        case Kind::Value: AppendEscaped(out, type.format(value)); break;
        default: break;
        }
    }
};

/// Reads XML elements into fields. Skips each value that can't be read, and continues with the next.
class Reader {
public:
    std::string reason; ///< error message for the first value that was skipped

    /// False when the value can't be read.
    bool Value(pugi::xml_node node, void* value, const Type& type) {
        const std::string_view text = node.text().get();
        const auto put = [&](auto parsed) {
            if (!parsed) return Fail(node, text, type);
            *static_cast<std::decay_t<decltype(*parsed)>*>(value) = *parsed;
            return true;
        };
        switch (type.kind) {
        case Kind::Bool: return put(ParseBool(text));
        case Kind::Int: return put(ParseInt(text));
        case Kind::Long: return put(ParseLong(text));
        case Kind::Float: return put(Special<float>(text, ParseFloat(text)));
        case Kind::Double: return put(Special<double>(text, ParseDouble(text)));
        case Kind::Text: *static_cast<std::string*>(value) = text; return true;
        case Kind::Date: return DateTime::ParseIso(text, *static_cast<DateTime*>(value)) || Fail(node, text, type);
        case Kind::Span: {
            const auto ticks = ParseLong(text);
            if (ticks) static_cast<TimeSpan*>(value)->ticks = *ticks;
            return ticks || Fail(node, text, type);
        }
        case Kind::Enum: {
            const auto* member = type.names->Find(Trim(text));
            auto number = member ? std::optional(member->value) : ParseInt(text);
            if (!number) number = type.names->FindUnknown(Trim(text));
            if (number) *static_cast<int*>(value) = *number;
            return number || Fail(node, text, type);
        }
        case Kind::Value: return type.parse(value, text) || Fail(node, text, type);
        case Kind::Optional: {
            if (Value(node, type.make(value), *type.item)) return true;
            type.clear(value);
            return false;
        }
        case Kind::Pointer: {
            void* inner = type.inner(value); // null, unless the constructor has made an object; that object is then filled
            return Value(node, inner ? inner : type.make(value), *type.item);
        }
        case Kind::List: List(node, value, type); return true;
        case Kind::Object: return Fields(node, value, type);
        case Kind::Reference: return true;
        }
        return true;
    }

private:
    void List(pugi::xml_node node, void* list, const Type& type) {
        std::vector<pugi::xml_node> good;
        bool isWhole = true;
        for (const auto item : node.children()) {
            if (item.type() != pugi::node_element) continue;
            if (Value(item, type.add(list), *type.item)) good.push_back(item);
            else isWhole = false;
        }
        if (isWhole) return;
        type.clear(list);
        for (const auto item : good) Value(item, type.add(list), *type.item);
    }

    /// A record is identified by its first field and its enums. False when one of them can't be read: the rest would mean nothing.
    bool Fields(pugi::xml_node node, void* object, const Type& type) {
        struct Visitor : FieldVisitor {
            Reader& reader;
            pugi::xml_node node, next;
            bool isKnown = true, isFirst = true;
            Visitor(Reader& reader, pugi::xml_node node) : reader(reader), node(node), next(node.first_child()) {}
            void Field(const char* name, void* value, const Type& type) override {
                const bool tells = std::exchange(isFirst, false) || type.kind == Kind::Enum;
                // Documents keep the order of the fields, so the next element is nearly always the right one.
                const auto found = next && !std::strcmp(next.name(), name) ? next : node.child(name);
                if (!found) return;
                next = found.next_sibling();
                if (!reader.Value(found, value, type) && tells) isKnown = false;
            }
        } visitor(*this, node);
        type.visit(object, visitor);
        return visitor.isKnown;
    }

    template<class T> static std::optional<T> Special(std::string_view text, std::optional<T> parsed) {
        text = Trim(text);
        if (text == "INF") return std::numeric_limits<T>::infinity();
        if (text == "-INF") return -std::numeric_limits<T>::infinity();
        if (text == "NaN") return std::numeric_limits<T>::quiet_NaN();
        return parsed;
    }

    bool Fail(pugi::xml_node node, std::string_view text, const Type& type) {
        if (reason.empty()) reason = Format("<{}>: \"{}\" is no {}", node.name(), text.substr(0, 60), type.name);
        return false;
    }
};

/// Removes the last value of a truncated text, since its end may be missing.
void DropLast(pugi::xml_node node) {
    while (node.last_child().type() == pugi::node_element) node = node.last_child();
    if (node.parent()) node.parent().remove_child(node);
}
}

namespace Xml {
std::string Write(const void* object, const Type& type) {
    Writer writer;
    writer.out.reserve(4096);
    writer.out = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n";
    const bool plain = type.kind != Kind::Object;
    writer.Element(type.name, const_cast<void*>(object), type,
                   plain ? "" : " xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\" xmlns:xsd=\"http://www.w3.org/2001/XMLSchema\"");
    writer.out.pop_back(); // no line feed after the root
    return std::move(writer.out);
}

bool Read(std::string_view text, void* object, const Type& type, std::string& reason) {
    pugi::xml_document document;
    const auto result = document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    Reader reader;
    if (!result) {
        reader.reason = Format("{} at character {}", result.description(), int64_t(result.offset));
        DropLast(document);
    }
    const auto root = document.document_element();
    if (root && type.name == root.name()) reader.Value(root, object, type);
    else if (result) reader.reason = Format("<{}> stands where <{}> is expected", root.name(), type.name);
    reason = std::move(reader.reason);
    return reason.empty();
}
}
