#include "engine/physics/contact_rows.h"

#include "engine/physics/vectors.h"

// A third of a step goes by in here. All sums have the library's order, so that the results are the same to the last bit.

namespace {
__m128 Read(const btVector3& v) { return _mm_loadu_ps(v.m_floats); }

/// How fast the body already moves against the contact.
float Speed(const btVector3& normal, const btVector3& lever, const btSolverBody& body) {
    const __m128 linear = _mm_mul_ps(Read(normal), Read(body.m_deltaLinearVelocity));
    const __m128 angular = _mm_mul_ps(Read(lever), Read(body.m_deltaAngularVelocity));
    const __m128 xy = _mm_unpacklo_ps(linear, angular), z = _mm_unpackhi_ps(linear, angular);
    const __m128 sums = _mm_add_ps(_mm_add_ps(xy, _mm_movehl_ps(xy, xy)), z);
    return _mm_cvtss_f32(_mm_add_ss(sums, _mm_shuffle_ps(sums, sums, 1)));
}

void Push(btSolverBody& body, const btVector3& normal, const btVector3& turn, float impulse) {
    const __m128 strength = _mm_set1_ps(impulse);
    const __m128 linear = _mm_mul_ps(_mm_mul_ps(_mm_mul_ps(Read(normal), Read(body.m_invMass)), strength), Read(body.m_linearFactor));
    const __m128 angular = _mm_mul_ps(Read(turn), _mm_mul_ps(strength, Read(body.m_angularFactor)));
    _mm_storeu_ps(body.m_deltaLinearVelocity.m_floats, _mm_add_ps(Read(body.m_deltaLinearVelocity), linear));
    _mm_storeu_ps(body.m_deltaAngularVelocity.m_floats, _mm_add_ps(Read(body.m_deltaAngularVelocity), angular));
}

/// Returns what was still missing. Whatever stands still for good has no original body.
template<bool HasUpperLimit> btScalar Solve(btSolverBody& a, btSolverBody& b, const btSolverConstraint& row) {
    const float before = row.m_appliedImpulse;
    float impulse = row.m_rhs - before * row.m_cfm;
    if (a.m_originalBody) impulse -= Speed(row.m_contactNormal1, row.m_relpos1CrossNormal, a) * row.m_jacDiagABInv;
    if (b.m_originalBody) impulse -= Speed(row.m_contactNormal2, row.m_relpos2CrossNormal, b) * row.m_jacDiagABInv;
    float sum = before + impulse;
    if (sum < row.m_lowerLimit) {
        sum = row.m_lowerLimit;
        impulse = sum - before;
    } else if (HasUpperLimit && sum > row.m_upperLimit) {
        sum = row.m_upperLimit;
        impulse = sum - before;
    }
    row.m_appliedImpulse = sum;
    if (impulse == 0) return 0;
    if (a.m_originalBody) Push(a, row.m_contactNormal1, row.m_angularComponentA, impulse);
    if (b.m_originalBody) Push(b, row.m_contactNormal2, row.m_angularComponentB, impulse);
    return btScalar(impulse * (1. / row.m_jacDiagABInv));
}
}

FastSolver::FastSolver() {
    m_cachedSolverMode = btContactSolverInfo().m_solverMode; // or the first step would choose the usual functions
    setConstraintRowSolverGeneric(Solve<true>);
    setConstraintRowSolverLowerLimit(Solve<false>);
}
