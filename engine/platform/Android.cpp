#include "engine/platform/Android.h"

#include "engine/core/Asset.h"
#include "engine/core/Immortal.h"
#include "engine/core/Json.h"
#include "engine/platform/AdSdk.h"
#include "engine/platform/AttributionSdk.h"

#include <fmt/ranges.h>

namespace Engine::Android {

namespace {

constexpr char JsonObjectClass[] = "org.json.JSONObject";

struct DefinedClasses {
    std::mutex Lock;
    std::map<std::string, InstancePtr, std::less<>> ByName;
};

Datum NewJsonObject(const Arguments& arguments) {
    // Without a map until parsing succeeds, so broken text and valid JSON of another kind, such as
    // `[1]`, end in the same error below.
    Value parsed;
    try {
        parsed = ParseJson(arguments.at(0).As<std::string>());
    } catch (const ContentError&) { // told below, without the text
    }
    if (!parsed.AsMap())
        throw Error("The text is no JSON object");
    // Written out once, here. "toString" gives this new text, which may differ in spacing from the
    // text that was passed in.
    const auto toString = [text = ToJson(parsed)](const Arguments&) { return text; };
    return std::make_shared<const Instance>(JsonObjectClass, MethodTable{{"toString", toString}});
}

InstancePtr BuiltInClass(std::string_view name) {
    if (name == JsonObjectClass)
        return std::make_shared<Instance>(JsonObjectClass, MethodTable{{"<init>", NewJsonObject}});
    if (name.starts_with(AttributionSdk::Package))
        return AttributionSdk::Get().FindClass(name);
    if (name.starts_with(AdSdk::Package))
        return AdSdk::Get().FindClass(name);
    return nullptr;
}

} // namespace

std::string Datum::ToString() const {
    return std::visit(
        []<class T>(const T& content) -> std::string {
            // Decided per type at compile time, so that fmt is never asked to format a pointer. An
            // empty InstancePtr reads "null", just like no content.
            if constexpr (std::same_as<T, std::monostate>)
                return "null";
            else if constexpr (!std::same_as<T, InstancePtr>)
                return fmt::format("{0}", content);
            else if (!content)
                return "null";
            else
                return content->Has("toString") ? content->Call("toString").ToString() : content->ClassName();
        },
        m_Content);
}

std::string Datum::ToLiteral() const {
    // Quotes inside the text aren't escaped: the result is for reading, not for parsing.
    if (If<std::string>())
        return '"' + ToString() + '"';
    // An InstancePtr that is empty still counts as an object here and gives `<null>`, while a
    // Datum without content gives `null`.
    if (If<InstancePtr>())
        return '<' + ToString() + '>';
    return If<std::int64_t>() ? ToString() + 'L' : ToString();
}

Method Procedure(std::function<void(const Arguments&)> work) {
    return [work = std::move(work)](const Arguments& arguments) {
        work(arguments);
        return Datum();
    };
}

Datum Instance::Invoke(std::string_view method, const Arguments& arguments) const {
    const auto found = m_Methods.find(method);
    if (found == m_Methods.end())
        throw Error(fmt::format("The Android class {0} has no method {1}", m_ClassName, method));
    return found->second(arguments);
}

InstancePtr FindClass(std::string_view name) {
    {
        DefinedClasses& defined = Immortal<DefinedClasses>();
        const std::scoped_lock lock(defined.Lock);
        if (const auto found = defined.ByName.find(name); found != defined.ByName.end())
            return found->second;
    }
    return BuiltInClass(name);
}

InstancePtr GetClass(std::string_view name) {
    if (InstancePtr found = FindClass(name))
        return found;
    throw Error(fmt::format("There is no Android class {0}", name));
}

void DefineClass(std::string name, MethodTable methods) {
    DefinedClasses& defined = Immortal<DefinedClasses>();
    const std::scoped_lock lock(defined.Lock);
    // Whoever already holds the replaced class keeps using the old one through its shared pointer;
    // only later lookups see the new one.
    defined.ByName[name] = std::make_shared<Instance>(name, std::move(methods));
}

InstancePtr CurrentActivity() {
    // One object for all callers. Its table is empty, so invoking anything on it throws Error.
    static const InstancePtr activity = std::make_shared<Instance>("activity", MethodTable());
    return activity;
}

} // namespace Engine::Android
