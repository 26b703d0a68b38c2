#include "engine/physics/contact_rows.h"

#include "engine/core/random.h"

#include <gtest/gtest.h>

namespace {
btVector3 Any() { return {Random::Range(-2.0f, 2.0f), Random::Range(-2.0f, 2.0f), Random::Range(-2.0f, 2.0f)}; }

struct Pair {
    btSolverBody a{}, b{};
    btSolverConstraint row{};
};

/// Two bodies on the move, the second mostly one that stands still for good.
Pair MakePair(btRigidBody& original) {
    Pair pair;
    const bool isGround = Random::Value() < 0.6f;
    for (btSolverBody* body : {&pair.a, &pair.b}) {
        const bool isFixed = body == &pair.b && isGround;
        body->m_originalBody = isFixed ? nullptr : &original;
        body->m_deltaLinearVelocity = body->m_deltaAngularVelocity = {0, 0, 0};
        if (isFixed) continue;
        body->m_deltaLinearVelocity = Any();
        body->m_deltaAngularVelocity = Any();
        body->m_invMass = body->m_linearFactor = {1, Random::Value(), 1};
        body->m_angularFactor = {1, 1, Random::Value()};
    }
    for (btVector3* part : {&pair.row.m_contactNormal1, &pair.row.m_relpos1CrossNormal, &pair.row.m_angularComponentA, &pair.row.m_relpos2CrossNormal,
                            &pair.row.m_angularComponentB})
        *part = Any();
    pair.row.m_contactNormal2 = -pair.row.m_contactNormal1;
    pair.row.m_appliedImpulse = Random::Value();
    pair.row.m_rhs = Random::Range(-1.0f, 1.0f);
    pair.row.m_cfm = Random::Value() * 0.1f;
    pair.row.m_jacDiagABInv = Random::Range(0.1f, 2.0f);
    pair.row.m_lowerLimit = Random::Range(-2.0f, 0.0f);
    pair.row.m_upperLimit = Random::Range(0.0f, 2.0f);
    return pair;
}
}

TEST(ContactRows, GiveTheLibrarysNumbersToTheLastBit) {
    Random::Seed(3);
    btSequentialImpulseConstraintSolver usual;
    FastSolver fast;
    btSphereShape ball(1);
    btRigidBody original(1, nullptr, &ball);
    for (int i = 0; i < 2000; ++i) {
        const bool hasUpperLimit = i % 2;
        Pair expected = MakePair(original), pair = expected;
        const auto solve = [hasUpperLimit](btSequentialImpulseConstraintSolver& solver, Pair& on) {
            const auto row = hasUpperLimit ? solver.getActiveConstraintRowSolverGeneric() : solver.getActiveConstraintRowSolverLowerLimit();
            return row(on.a, on.b, on.row);
        };
        ASSERT_EQ(solve(usual, expected), solve(fast, pair)) << i;
        ASSERT_EQ(float(expected.row.m_appliedImpulse), float(pair.row.m_appliedImpulse)) << i;
        for (const auto& [one, other] : {std::pair{&expected.a, &pair.a}, {&expected.b, &pair.b}}) {
            ASSERT_EQ(one->m_deltaLinearVelocity, other->m_deltaLinearVelocity) << i;
            ASSERT_EQ(one->m_deltaAngularVelocity, other->m_deltaAngularVelocity) << i;
        }
    }
}
