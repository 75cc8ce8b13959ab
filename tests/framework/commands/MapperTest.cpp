/*
 * Tests the Mapper table by itself, without a channel. Map() on the table starts a binding, and
 * further Map() and To() calls on that binding add keys and values, each value with an optional
 * script value beside it.
 */
#include "framework/commands/Mapper.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

TEST(Mapper, ABindingReplacesThatOfItsKeyWithItsFirstValue) {
    Mapper table;
    table.Map("k").To("a").To("b", "script");
    Mapping& second = table.Map("k");
    EXPECT_EQ(table.GetMapping("k")->value(), (ValueList{"a", "b"}));
    EXPECT_EQ(table.GetMapping("k")->luaValue(), (ValueList{nullptr, "script"}));
    // Until this first value the new binding was empty, and lookups of "k" still found the old
    // one.
    second.To("c");
    EXPECT_EQ(table.GetMapping("k")->value(), ValueList{"c"});
}

TEST(Mapper, ABindingStandsAndGoesUnderAllItsKeys) {
    Mapper table;
    Mapping& binding = table.Map("k").Map("l").Map("m").To("a");
    // Only this key goes. The binding stays under "k" and "l" until UnMap removes it from both.
    table.RemoveKey("m");
    EXPECT_EQ(table.GetMapping("l"), &binding);
    EXPECT_EQ(binding.key(), (ValueList{"k", "l"}));
    table.UnMap(&binding);
    EXPECT_TRUE(table.GetAllMapping().empty());
}

TEST(Mapper, RemovesTheFirstEqualValueAndWithTheLastOneTheKey) {
    Mapper table;
    Mapping& binding = table.Map("k").To("a", 1).To("a", 2);
    table.RemoveValue(&binding, "a");
    // The script value 2 is left, which shows that the first of the two equal values was removed.
    EXPECT_EQ(table.GetMapping("k")->luaValue(), ValueList{2});
    table.RemoveValue(&binding, "a");
    EXPECT_EQ(table.GetMapping("k"), nullptr);
}

TEST(Mapper, DescribesItselfInTableOrder) {
    Mapper table;
    table.Map("z").To("a");
    table.Map("k").To("b");
    // Binding "z" again replaces its value but keeps its place ahead of "k".
    table.Map("z").To("c").To("d");
    const std::string rule = std::string(48, '*') + '\n';
    EXPECT_EQ(table.ToString(), "z\n\n【key】z\n\n【value】c\nd\n\n" + rule + "k\n\n【key】k\n\n【value】b\n\n" + rule);
}

} // namespace
